import type { DownloadItem } from '@/account/stores/downloads';
import { files } from '@/platform/files';
import { ensureDirectoryExists, formatBytes, HLS_FILE, METADATA_FILE, MP4_FILE, THUMBNAIL_FILE } from './files';
import { downloadHlsContent } from './hls/downloadHls';
import { type ContentOrder, downloadMp4Content, type KeptContent } from './mp4';

export interface TalkOrder extends ContentOrder {
  readonly id: string;
  readonly resolution: 'HD' | 'SD';
  readonly type: 'MP4' | 'HLS';
  /** Puts what the catalogue says of it into its folder. Never rejects. */
  readonly keepTalk: () => Promise<void>;
}

/** Brings a talk's film to the device. Fulfils with what its record gains; rejects when it could not be had. */
export async function downloadTalk(order: TalkOrder): Promise<Partial<DownloadItem>> {
  const { id, destination, type } = order;
  const { totalBytes, availableSubtitles } =
    type === 'MP4' ? await downloadMp4Content(order, prepareFolder(order)) : await downloadStream(order);
  const { size: pictureBytes = 0 } = await files.read(`${destination}/${THUMBNAIL_FILE}`);
  return {
    videoLocalUri: type === 'MP4' ? `${destination}/${MP4_FILE}` : `${id}/${HLS_FILE}`,
    absolutePath: destination,
    downloadSize: formatBytes(totalBytes + pictureBytes),
    downloadType: type,
    ...(type === 'HLS' && { availableSubtitles }),
  };
}

async function downloadStream(order: TalkOrder): Promise<KeptContent> {
  await prepareFolder(order);
  return downloadHlsContent({ ...order, masterUrl: order.url });
}

async function prepareFolder({ destination, type, keepTalk }: TalkOrder): Promise<void> {
  // First the file that makes a folder a whole talk: an interrupted download must not pass for one.
  await files.remove(`${destination}/${METADATA_FILE}`);
  // A film goes on from its beginning, a stream is another folder each time.
  if (type === 'HLS') await files.remove(destination);
  await ensureDirectoryExists(destination);
  await keepTalk();
}
