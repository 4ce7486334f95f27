import { connectivity } from '../connectivity';
import { createTransfers, type Part } from './transfer';
import type { Answer, Question } from './worker';

interface Running extends Part {
  resolve(status: number): void;
  reject(error: Error): void;
}

const running = new Map<number, Running>();
let worker: Worker | undefined;
let lastId = 0;

function startWorker(): Worker {
  const started = new Worker(new URL('./worker', window.location.href));
  started.onmessage = ({ data }: MessageEvent<Answer>) => {
    const part = running.get(data.id);
    if ('begun' in data) part?.onBegin?.(data.begun);
    else if ('written' in data) part?.onProgress(data.written, data.expected);
    else if ('status' in data) part?.resolve(data.status);
    else part?.reject(Object.assign(new Error(data.message), { name: data.name }));
  };
  started.onerror = ({ message }) => {
    worker = undefined;
    for (const part of running.values()) part.reject(new Error(`The transfer worker died: ${message}`));
  };
  return started;
}

const ask = (question: Question) => {
  worker ??= startWorker();
  worker.postMessage(question);
};

/** The test console's flight mode has to end what the browser itself would let go on. */
export const transfers = createTransfers(async (part) => {
  const isOffline = () => connectivity.current().isConnected === false;
  if (isOffline()) throw new TypeError('No network');
  const id = ++lastId;
  const cancel = () => ask({ id, isCancelled: true });
  const unfollow = connectivity.subscribe(() => isOffline() && cancel());
  part.signal.addEventListener('abort', cancel);
  const { url, file, etag, from, room, isMedia } = part;
  try {
    return await new Promise<number>((resolve, reject) => {
      running.set(id, { ...part, resolve, reject });
      ask({ id, part: { url, file, etag, from, room, isMedia } });
    });
  } finally {
    running.delete(id);
    part.signal.removeEventListener('abort', cancel);
    unfollow();
  }
});
