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
  const folderReady = prepareFolder(order);
  // The film doesn't wait for it, but the folder is free only when it has ended.
  const talkKept = folderReady.then(order.keepTalk, () => {});
  let picture: ReturnType<typeof files.read> | undefined;
  const lookAtPicture = () => {
    picture ??= files.read(`${destination}/${THUMBNAIL_FILE}`);
    return picture;
  };
  const onProgress = (fraction: number) => {
    order.onProgress(fraction);
    if (fraction === 1) lookAtPicture(); // while the film is being closed
  };
  const content = downloadContent({ ...order, onProgress }, folderReady);
  const { totalBytes, availableSubtitles } = await content.finally(() => talkKept);
  const { size: pictureBytes = 0 } = await lookAtPicture();
  return {
    videoLocalUri: type === 'MP4' ? `${destination}/${MP4_FILE}` : `${id}/${HLS_FILE}`,
    absolutePath: destination,
    downloadSize: formatBytes(totalBytes + pictureBytes),
    downloadType: type,
    ...(type === 'HLS' && { availableSubtitles }),
  };
}

async function downloadContent(order: TalkOrder, folderReady: Promise<void>): Promise<KeptContent> {
  if (order.type === 'MP4') return downloadMp4Content(order, folderReady);
  await folderReady;
  return downloadHlsContent({ ...order, masterUrl: order.url });
}

async function prepareFolder({ destination, type }: TalkOrder): Promise<void> {
  // The file that makes a folder a whole talk goes before the film comes: an interrupted download must not pass for one.
  const unmarked = files.remove(`${destination}/${METADATA_FILE}`);
  // A film goes on from its beginning, a stream is another folder each time.
  if (type === 'HLS') await unmarked.then(() => files.remove(destination));
  await Promise.all([unmarked, ensureDirectoryExists(destination)]);
}
