import { passFault } from '../testConsole';
import { toFileError } from './noRoom';
import { findPlace, openFile, openFolder, PRIVATE_FILES } from './privateFolder';
import type { Files } from './types';

/** Not yet known to the compiler. */
type Movable = FileSystemFileHandle & { move(folder: FileSystemDirectoryHandle, name: string): Promise<void> };
type Listed = FileSystemDirectoryHandle & { keys(): AsyncIterable<string> };

const isMissing = (error: unknown) => error instanceof DOMException && error.name === 'NotFoundError';
const isOfOtherKind = (error: unknown) => error instanceof DOMException && error.name === 'TypeMismatchError';

export const files = {
  documentsUrl: `${PRIVATE_FILES}documents/`,
  cacheUrl: undefined,
  async makeFolder(address) {
    await passFault('files', 'makeFolder');
    await openFolder(address, { create: true });
  },
  async read(address) {
    try {
      const file = await (await openFile(address)).getFile();
      return { exists: true, isFolder: false, size: file.size };
    } catch (error) {
      if (isOfOtherKind(error)) return { exists: true, isFolder: true };
      if (isMissing(error)) return { exists: false, isFolder: false };
      throw error;
    }
  },
  async list(address) {
    const names: string[] = [];
    for await (const name of ((await openFolder(address)) as Listed).keys()) names.push(encodeURIComponent(name));
    return names;
  },
  async move(from, to) {
    const { folder, name } = await findPlace(to);
    await ((await openFile(from)) as Movable).move(folder, name);
  },
  readText: async (address) => (await (await openFile(address)).getFile()).text(),
  async writeText(address, text) {
    await passFault('files', 'writeText');
    try {
      const writer = await (await openFile(address, { create: true })).createWritable();
      await writer.write(text);
      await writer.close();
    } catch (error) {
      throw toFileError(error);
    }
  },
  async remove(address) {
    try {
      const { folder, name } = await findPlace(address);
      await folder.removeEntry(name, { recursive: true });
    } catch (error) {
      if (!isMissing(error)) throw error;
    }
  },
  async freeBytes() {
    const { quota, usage = 0 } = await navigator.storage.estimate();
    return quota === undefined ? undefined : Math.max(0, quota - usage);
  },
} satisfies Files;
