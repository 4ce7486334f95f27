/**
 * What the catalogue says of a talk, kept beside its film: a talk may leave the catalogue while it lies on the device,
 * and can still be found, played and removed then.
 */
import { type DownloadItem, useDownloadStore } from '@/account/stores/downloads';
import { isRecord, parseJson } from '@/account/stores/recordStorage';
import { getLiveStoreDatabase } from '@/data/database/front';
import { findVideoById, type VideoRecord } from '@/data/queries/videos';
import { t } from '@/i18n/t';
import { files } from '@/platform/files';
import { ensureDirectoryExists, talkFolder } from './files';

const TALK_FILE = 'talk.json';

/** For as long as the catalogue knows the talk. A file that is there stays: it is read only when nothing newer is. */
export async function keepTalk(id: string): Promise<void> {
  const folder = talkFolder(id);
  const file = `${folder}/${TALK_FILE}`;
  if ((await files.read(file)).exists) return;
  const database = await getLiveStoreDatabase();
  const talk = database && (await findVideoById(database, id));
  if (!talk) return;
  await ensureDirectoryExists(folder);
  await files.writeText(file, JSON.stringify(talk));
}

/** Null for a talk that isn't on the device. */
export async function readKeptTalk(id: string): Promise<VideoRecord | null> {
  const item = useDownloadStore.getState().downloads[id];
  if (item?.state !== 'DONE') return null;
  const kept = parseJson(await files.readText(`${talkFolder(id)}/${TALK_FILE}`).catch(() => undefined));
  return isRecord(kept) && kept.id === id ? ({ ...namelessTalk(item), ...kept } as VideoRecord) : namelessTalk(item);
}

/** Of a talk that had left the catalogue before anybody kept what it says: enough to play and remove it. */
export function namelessTalk({ id, imageUrlLocal = '', createdAt = 0 }: DownloadItem): VideoRecord {
  return {
    id,
    videoId: id,
    title: t('unavailableContentError.title'),
    imageUrl: imageUrlLocal,
    context: '',
    description: '',
    duration: 0,
    filmedTimestamp: 0,
    mediaSlug: '',
    mediaType: 'video',
    publishedTimestamp: 0,
    slug: '',
    speakerName: '',
    url: '',
    startTime: 0,
    youtubeIdentifier: '',
    createdAt,
    updatedAt: createdAt,
    dubbedStreams: null,
    hasDubbedStreams: false,
    subtitlesMetadataUrl: null,
  };
}
