import { DownloadTask, File } from 'expo-file-system';
import { createTransfers, type Part } from './transfer';

/** The device's task takes an error status for a failure, and tells it only in words. */
const ERROR_STATUS = /\bHTTP (\d{3})\b/;

/** The device's task tells nothing of an answer's type, so the file itself has to. */
function isText(file: File): boolean {
  const handle = file.open();
  try {
    return /^\s*[<{[]/.test(String.fromCharCode(...handle.readBytes(Math.min(64, file.size ?? 0))));
  } finally {
    handle.close();
  }
}

async function load({ url, file, etag, from, isMedia, signal, onProgress }: Part): Promise<number> {
  const options = {
    signal,
    headers: from > 0 && etag ? { 'If-Range': etag } : undefined,
    onProgress: ({ bytesWritten, totalBytes }: { readonly bytesWritten: number; readonly totalBytes: number }) =>
      onProgress(bytesWritten, Math.max(0, totalBytes)),
  };
  const rest = { url, fileUri: file, isDirectory: false, resumeData: String(from) };
  const task = from > 0 ? DownloadTask.fromSavable(rest, options) : new DownloadTask(url, new File(file), options);
  try {
    await (from > 0 ? task.resumeAsync() : task.downloadAsync());
    if (isMedia && isText(new File(file))) {
      new File(file).delete();
      throw new Error('A text came in place of the file');
    }
    return 200;
  } catch (error) {
    const [, status] = ERROR_STATUS.exec(String(error)) ?? [];
    if (status) return Number(status);
    throw error;
  } finally {
    task.release();
  }
}

export const transfers = createTransfers(load);
