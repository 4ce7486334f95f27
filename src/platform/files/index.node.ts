import { mkdtempSync, rmSync } from 'node:fs';
import { mkdir, open, readdir, readFile, rename, rm, stat, statfs, writeFile } from 'node:fs/promises';
import os from 'node:os';
import path from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';
import { processMemory } from '../processMemory';
import { passFault } from '../testConsole';
import { toFileError } from './noRoom';
import type { Files } from './types';

/** One folder for the process, which a new start of the app finds again. */
function documentsFolder(): string {
  const kept = processMemory<string>('files');
  const known = kept.get('documents');
  if (known) return known;
  const made = mkdtempSync(path.join(os.tmpdir(), 'vyk-files-'));
  kept.set('documents', made);
  process.once('exit', () => rmSync(made, { recursive: true, force: true }));
  return made;
}

export const files = {
  documentsUrl: `${pathToFileURL(documentsFolder()).href}/`,
  cacheUrl: undefined,
  async makeFolder(address) {
    await passFault('files', 'makeFolder');
    await mkdir(fileURLToPath(address), { recursive: true });
  },
  async read(address) {
    const found = await stat(fileURLToPath(address)).catch(() => undefined);
    if (!found) return { exists: false, isFolder: false };
    return found.isDirectory()
      ? { exists: true, isFolder: true }
      : { exists: true, isFolder: false, size: Number(found.size) };
  },
  list: async (address) => (await readdir(fileURLToPath(address))).map(encodeURIComponent),
  move: (from, to) => rename(fileURLToPath(from), fileURLToPath(to)),
  readText: (address) => readFile(fileURLToPath(address), 'utf8'),
  async readBytes(address, from, length) {
    const file = await open(fileURLToPath(address));
    try {
      const { bytesRead, buffer } = await file.read(new Uint8Array(length), 0, length, from);
      return buffer.subarray(0, bytesRead);
    } finally {
      await file.close();
    }
  },
  async writeText(address, text) {
    await passFault('files', 'writeText');
    await writeFile(fileURLToPath(address), text).catch((error) => {
      throw toFileError(error);
    });
  },
  remove: (address) => rm(fileURLToPath(address), { recursive: true, force: true }),
  async freeBytes() {
    const { bavail, bsize } = await statfs(documentsFolder());
    return bavail * bsize;
  },
} satisfies Files;
