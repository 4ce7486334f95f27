import { passFault } from '../testConsole';
import { toFileError } from './noRoom';
import { findPlace, openFile, openFolder, PRIVATE_FILES } from './privateFolder';
import type { Files } from './types';

/** Not yet known to the compiler. */
type Movable = FileSystemFileHandle & { move(folder: FileSystemDirectoryHandle, name: string): Promise<void> };
type Listed = FileSystemDirectoryHandle & { keys(): AsyncIterable<string> };

// After a reload the old page's worker may hold a file for some more moments, on a busy machine for seconds.
const HANDOVER_MS = 10_000;
const RETRY_MS = 50;

const isHeld = (error: unknown) =>
  error instanceof DOMException && /^(NoModificationAllowed|InvalidState)Error$/.test(error.name);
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
  async readBytes(address, from, length) {
    const file = await (await openFile(address)).getFile();
    return new Uint8Array(await file.slice(from, from + length).arrayBuffer());
  },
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
    for (const start = Date.now(); ; await new Promise((resolve) => setTimeout(resolve, RETRY_MS))) {
      try {
        const { folder, name } = await findPlace(address);
        return await folder.removeEntry(name, { recursive: true });
      } catch (error) {
        if (isMissing(error)) return;
        if (!isHeld(error) || Date.now() - start > HANDOVER_MS) throw error;
      }
    }
  },
  async freeBytes() {
    const { quota, usage = 0 } = await navigator.storage.estimate();
    return quota === undefined ? undefined : Math.max(0, quota - usage);
  },
} satisfies Files;
