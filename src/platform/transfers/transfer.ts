import { connectivity } from '../connectivity';
import { files } from '../files';
import { NoRoomError, toFileError } from '../files/noRoom';
import type { Transfer, TransferOrder, Transfers } from './types';

/** One request: all of the file, or with `from` what follows the bytes that are there. Fulfils with its status. */
export interface Part extends TransferOrder {
  readonly from: number;
  readonly signal: AbortSignal;
  readonly onProgress: (written: number, expected: number) => void;
}

const SILENCE_MS = 60_000;
const MOST_CONTINUATIONS = 3;
const PAUSE_MS = 500; // a device notices a moment after its sockets that it is offline
const FAREWELL_MS = 1_000; // some devices never tell that a cancelled request has ended

const wait = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

export function createTransfers(load: (part: Part) => Promise<number>): Transfers {
  /** Fails after a minute without a byte. */
  function watch(order: TransferOrder, from: number, cancelled: AbortSignal, onByte: () => void): Promise<number> {
    const stop = new AbortController();
    const cancel = () => stop.abort();
    cancelled.addEventListener('abort', cancel);
    return new Promise<number>((resolve, reject) => {
      let silence: ReturnType<typeof setTimeout> | undefined;
      const listen = () => {
        clearTimeout(silence);
        silence = setTimeout(() => {
          reject(new SilenceError(`No byte for ${SILENCE_MS / 1000} s`));
          stop.abort();
        }, SILENCE_MS);
      };
      listen();
      const onProgress = (written: number, expected: number) => {
        if (stop.signal.aborted) return;
        listen();
        onByte();
        order.onProgress?.(written, expected);
      };
      load({ ...order, from, signal: stop.signal, onProgress })
        .then(resolve, reject)
        .finally(() => clearTimeout(silence));
    }).finally(() => cancelled.removeEventListener('abort', cancel));
  }

  async function run(order: TransferOrder, cancelled: AbortSignal): Promise<{ readonly status: number }> {
    let from = 0;
    let hasBegun = false;
    const noteByte = () => {
      hasBegun = true;
    };
    for (let continuations = 0; ; continuations++) {
      try {
        return { status: await watch(order, from, cancelled, noteByte) };
      } catch (failure) {
        const error = toFileError(failure);
        const isFinal = error instanceof NoRoomError || error instanceof SilenceError;
        if (isFinal || !hasBegun || cancelled.aborted || continuations === MOST_CONTINUATIONS) throw error;
        await wait(PAUSE_MS);
        if (cancelled.aborted || connectivity.current().isConnected === false) throw error;
        from = order.etag ? ((await files.read(order.file)).size ?? 0) : 0;
      }
    }
  }

  return {
    start(order): Transfer {
      const cancelled = new AbortController();
      const loaded = run(order, cancelled.signal);
      const left = new Promise<undefined>((resolve) => {
        cancelled.signal.addEventListener('abort', () => {
          // The file is free again once the request has ended.
          void Promise.race([loaded.catch(() => {}), wait(FAREWELL_MS)]).then(() => resolve(undefined));
        });
      });
      const ended = Promise.race([
        loaded.then(
          (end) => (cancelled.signal.aborted ? undefined : end),
          (error) => (cancelled.signal.aborted ? undefined : Promise.reject(error)),
        ),
        left,
      ]);
      return { ended, cancel: () => cancelled.abort() };
    },
  };
}

class SilenceError extends Error {}
