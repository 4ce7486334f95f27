import { DownloadTask, File } from 'expo-file-system';
import { files } from '../files';
import { answerError } from './answerError';
import { askForHead, type Head } from './askForHead';
import { demandRoom } from './demandRoom';
import { createTransfers, OUTSIDE_OF_FILE, type Part } from './transfer';

/** The device's task takes an error status for a failure, and tells it only in words. */
const ERROR_STATUS = /\bHTTP (\d{3})\b/;

/** The device's task tells nothing of an answer's type, so the file itself has to. */
const isText = async (file: string): Promise<boolean> =>
  /^\s*[<{[]/.test(String.fromCharCode(...(await files.readBytes(file, 0, 64))));

/** Learns what is about to come, and readies the file for it. Fulfils with the first byte that is still to come. */
async function prepare({
  url,
  file,
  etag,
  from,
  room,
  signal,
  onBegin,
}: Part): Promise<Head & { readonly from: number }> {
  if (!onBegin) return { length: 0, from };
  const head = await askForHead(url, signal);
  // Where nobody answers, the question for the rest names the beginning once more.
  const name = head.etag ?? etag;
  const start = name === etag && (head.length === 0 || from <= head.length) ? from : 0;
  demandRoom(head.length - start, room);
  const old = new File(file);
  // The old film goes first: a kill in between must not give it the new one's name.
  if (start === 0 && old.exists) old.delete();
  onBegin(name);
  return { length: head.length, from: start };
}

async function load(part: Part): Promise<number> {
  const { url, file, etag, isMedia, signal, onProgress } = part;
  const { length, from } = await prepare(part);
  if (from > 0 && from === length) {
    onProgress(from, from);
    return 200;
  }
  const options = {
    signal,
    headers: from > 0 && etag ? { 'If-Range': etag } : undefined,
    onProgress: ({ bytesWritten, totalBytes }: { readonly bytesWritten: number; readonly totalBytes: number }) =>
      // What was told before holds: the task takes a film that ends early, in good order, for a whole one.
      onProgress(bytesWritten, length || Math.max(0, totalBytes)),
  };
  const rest = { url, fileUri: file, isDirectory: false, resumeData: String(from) };
  const task = from > 0 ? DownloadTask.fromSavable(rest, options) : new DownloadTask(url, new File(file), options);
  try {
    await (from > 0 ? task.resumeAsync() : task.downloadAsync());
    if (isMedia && (await isText(file))) {
      new File(file).delete();
      throw answerError('otherFile', 'A text came in place of the file');
    }
    return 200;
  } catch (error) {
    const status = Number(ERROR_STATUS.exec(String(error))?.[1]);
    // Told of more than there is: of the same film nothing follows these bytes, and all of it would come again each time.
    if (status === OUTSIDE_OF_FILE && from > 0 && length > 0) {
      onProgress(from, from);
      return 200;
    }
    if (status) return status;
    throw error;
  } finally {
    task.release();
  }
}

export const transfers = createTransfers(load);
