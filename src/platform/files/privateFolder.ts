// The browser's private file system. The page's worker answers the same addresses from there, so that pictures and
// videos find their files.

export const PRIVATE_FILES = 'https://127.0.0.1/';

/** The names on the way to an address, from the root of the private file system. */
function namesOf(address: string): string[] {
  if (!address.startsWith(PRIVATE_FILES)) throw new TypeError(`Not a file of this app: ${address}`);
  return new URL(address).pathname.split('/').filter(Boolean).map(decodeURIComponent);
}

let root: Promise<FileSystemDirectoryHandle> | undefined;

export async function openFolder(address: string, options?: FileSystemGetDirectoryOptions) {
  root ??= navigator.storage.getDirectory();
  let folder = await root;
  for (const name of namesOf(address)) folder = await folder.getDirectoryHandle(name, options);
  return folder;
}

/** The folder that something lies in, and its name there. */
export async function findPlace(address: string) {
  const name = namesOf(address).at(-1);
  if (!name) throw new TypeError(`No name: ${address}`);
  return { folder: await openFolder(new URL(address.endsWith('/') ? '..' : '.', address).href), name };
}

export async function openFile(address: string, options?: FileSystemGetFileOptions): Promise<FileSystemFileHandle> {
  const { folder, name } = await findPlace(address);
  return folder.getFileHandle(name, options);
}
