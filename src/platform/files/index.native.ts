import { Directory, File, FileMode, Paths } from 'expo-file-system';
import { toFileError } from './noRoom';
import type { Files } from './types';

/** The getters throw on a device that lacks the folder. */
function addressOf(folder: () => Directory): string | undefined {
  try {
    return folder().uri.replace(/\/*$/, '/');
  } catch {
    return undefined;
  }
}

/** The library's calls answer at once or throw, but for `text` and `move`. */
const at = (address: string) => (Paths.info(address).isDirectory ? new Directory(address) : new File(address));

export const files = {
  documentsUrl: addressOf(() => Paths.document),
  cacheUrl: addressOf(() => Paths.cache),
  async makeFolder(address) {
    new Directory(address).create({ intermediates: true, idempotent: true });
  },
  async read(address) {
    const { exists, isDirectory } = Paths.info(address);
    if (!exists || isDirectory) return { exists, isFolder: isDirectory === true };
    return { exists, isFolder: false, size: new File(address).size };
  },
  list: async (address) =>
    new Directory(address).listAsRecords().map(({ uri }) => uri.replace(/\/$/, '').replace(/^.*\//, '')),
  move: (from, to) => new File(from).move(new File(to), { overwrite: true }),
  readText: (address) => new File(address).text(),
  async readBytes(address, from, length) {
    const handle = new File(address).open(FileMode.ReadOnly);
    try {
      const rest = Math.max(0, (handle.size ?? 0) - from);
      if (rest === 0) return new Uint8Array();
      handle.offset = from;
      return handle.readBytes(Math.min(length, rest));
    } finally {
      handle.close();
    }
  },
  async writeText(address, text) {
    try {
      new File(address).write(text);
    } catch (error) {
      throw toFileError(error);
    }
  },
  async remove(address) {
    if (Paths.info(address).exists) at(address).delete();
  },
  freeBytes: async () => Paths.availableDiskSpace ?? undefined,
} satisfies Files;
