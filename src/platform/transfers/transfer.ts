import { appState } from '../appState';
import { connectivity } from '../connectivity';
import { files } from '../files';
import { NoRoomError, toFileError } from '../files/noRoom';
import { pause } from '../pause';
import type { Transfer, TransferOrder, Transfers } from './types';
import { isWrongPart } from './wrongPart';

/** One request: all of the file, or with `from` what follows the bytes that are there. Fulfils with its status. */
export interface Part extends TransferOrder {
  readonly from: number;
  readonly signal: AbortSignal;
  readonly onProgress: (written: number, expected: number) => void;
}

/** Silence is counted in steps: a device that froze the app for an hour has missed one step, not an hour of bytes. */
const SILENT_STEP_MS = 5_000;
const MOST_SILENT_STEPS = 12;
const MOST_CONTINUATIONS = 3;
const PAUSE_MS = 500; // a device notices a moment after its sockets that it is offline
const FAREWELL_MS = 1_000; // some devices never tell that a cancelled request has ended
const OUTSIDE_OF_FILE = 416;

const device = { appState, connectivity };

export function createTransfers(load: (part: Part) => Promise<number>): Transfers {
  /** Fails after a minute without a byte. */
  function watch(order: TransferOrder, from: number, cancelled: AbortSignal, onByte: () => void): Promise<number> {
    const stop = new AbortController();
    const cancel = () => stop.abort();
    cancelled.addEventListener('abort', cancel);
    let silentSteps = 0;
    let listening: ReturnType<typeof setInterval> | undefined;
    return new Promise<number>((resolve, reject) => {
      listening = setInterval(() => {
        silentSteps += 1;
        if (silentSteps < MOST_SILENT_STEPS) return;
        reject(new SilenceError(`No byte for ${(MOST_SILENT_STEPS * SILENT_STEP_MS) / 1000} s`));
        stop.abort();
      }, SILENT_STEP_MS);
      const onProgress = (written: number, expected: number) => {
        if (stop.signal.aborted) return;
        silentSteps = 0;
        onByte();
        order.onProgress?.(written, expected);
      };
      load({ ...order, from, signal: stop.signal, onProgress }).then(resolve, reject);
    }).finally(() => {
      clearInterval(listening);
      cancelled.removeEventListener('abort', cancel);
    });
  }

  async function run(order: TransferOrder, cancelled: AbortSignal): Promise<{ readonly status: number }> {
    let { etag } = order;
    const onBegin =
      order.onBegin &&
      ((name: string | undefined) => {
        etag = name;
        order.onBegin?.(name);
      });
    /** A part can only follow bytes of the same content. */
    const countKept = async () => (etag ? ((await files.read(order.file)).size ?? 0) : 0);
    let from = await countKept();
    let hasBegun = false;
    const noteByte = () => {
      hasBegun = true;
    };
    for (let continuations = 0; ; continuations++) {
      // Perhaps while the bytes were counted.
      if (cancelled.aborted) throw new Error('Cancelled');
      try {
        const status = await watch({ ...order, etag, onBegin }, from, cancelled, noteByte);
        if (status !== OUTSIDE_OF_FILE || from === 0) return { status };
        from = 0;
      } catch (failure) {
        const error = toFileError(failure);
        const isMisled = isWrongPart(error) && from > 0;
        const isFinal = error instanceof NoRoomError || error instanceof SilenceError;
        const isHopeless = isFinal || !(hasBegun || isMisled) || continuations === MOST_CONTINUATIONS;
        if (isHopeless || cancelled.aborted) throw error;
        await pause(PAUSE_MS, device);
        if (cancelled.aborted || connectivity.current().isConnected === false) throw error;
        // A service that answers with another part than the one asked for may still know the whole file.
        from = isMisled ? 0 : await countKept();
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
          void Promise.race([loaded.catch(() => {}), pause(FAREWELL_MS, device)]).then(() => resolve(undefined));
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
