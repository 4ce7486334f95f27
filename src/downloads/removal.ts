import type { DownloadItem } from '@/account/stores/downloads';
import { files } from '@/platform/files';
import { METADATA_FILE, SERVER_ROOT_PATH, STATIC_SERVER_PATH, talkFolder } from './files';

/** Talks of the earlier release name their files by path or address. Undefined for a place below another file's. */
function addressOf(place: string | undefined): string | undefined {
  if (!place) return undefined;
  const address = place.startsWith('/') ? `file://${place.split('/').map(encodeURIComponent).join('/')}` : place;
  const isPlain = /^[a-z]+:\/\//i.test(address) && !/(^|\/)(\.|%2e){2}(\/|$)/i.test(address);
  return isPlain ? address.replace(/\/+$/, '') : undefined;
}

const isWithin = (address: string | undefined, folder: string) =>
  address === folder || Boolean(address?.startsWith(`${folder}/`));

/** Without it a folder no longer passes for a whole talk, whatever happens to the rest. */
export const removeMetadata = (id: string): Promise<void> =>
  inOwnFolder(id, (folder) => files.remove(`${folder}/${METADATA_FILE}`));

/** All that a talk has on the device; `others` are the talks that stay. */
export async function removeFiles(id: string, item: DownloadItem | undefined, others: readonly DownloadItem[]) {
  await inOwnFolder(id, files.remove);
  const taken = others.flatMap(({ absolutePath, videoLocalUri, imageUrlLocal }) =>
    [absolutePath, videoLocalUri, imageUrlLocal].flatMap((place) => addressOf(place) ?? []),
  );
  for (const file of [item?.videoLocalUri, item?.imageUrlLocal].map(addressOf)) {
    if (file && !taken.includes(file)) await removeFile(file);
  }
  const folder = addressOf(item?.absolutePath);
  if (!folder || folder === addressOf(SERVER_ROOT_PATH) || !isWithin(folder, SERVER_ROOT_PATH.replace(/\/$/, '')))
    return;
  const isShared = isWithin(STATIC_SERVER_PATH, folder) || taken.some((place) => isWithin(place, folder));
  if (!isShared) await files.remove(folder).catch(() => {});
}

async function removeFile(address: string): Promise<void> {
  const { exists, isFolder } = await files.read(address).catch(() => ({ exists: false, isFolder: false }));
  if (exists && !isFolder) await files.remove(address).catch(() => {});
}

/** Nothing for an id that is no name for a folder. */
async function inOwnFolder(id: string, work: (folder: string) => Promise<void>): Promise<void> {
  let folder: string;
  try {
    folder = talkFolder(id);
  } catch {
    return;
  }
  await work(folder).catch(() => {});
}
