import { appState } from '../appState';
import { connectivity } from '../connectivity';
import { files } from '../files';
import { NoRoomError, toFileError } from '../files/noRoom';
import { pause } from '../pause';
import { isOtherFile, isWrongPart } from './answerError';
import { isBusy, MOST_TRIES, restMs } from './tries';
import type { Transfer, TransferOrder, Transfers } from './types';

/** One request: all of the file, or with `from` what follows the bytes that are there. Fulfils with its status. */
export interface Part extends TransferOrder {
  readonly from: number;
  readonly signal: AbortSignal;
  readonly onProgress: (written: number, expected: number) => void;
}

/** Silence is counted in steps: a device that froze the app for an hour has missed one step, not an hour of bytes. */
const SILENT_STEP_MS = 5_000;
const MOST_SILENT_STEPS = 12;
const MOST_TRIES_UNSEEN = 3;
const SILENT_TRIES = 4; // what a minute of silence counts for: a new connection often cures it, or nothing does
const FAREWELL_MS = 1_000; // some devices never tell that a cancelled request has ended
export const OUTSIDE_OF_FILE = 416;

const device = { appState, connectivity };

/** The file is free again once the request that writes it has ended. */
const leave = (loaded: Promise<unknown>): Promise<unknown> =>
  Promise.race([loaded.catch(() => {}), pause(FAREWELL_MS, device)]);

export function createTransfers(load: (part: Part) => Promise<number>): Transfers {
  /** Fails after a minute without a byte. */
  function watch(
    order: TransferOrder,
    from: number,
    cancelled: AbortSignal,
    onBytes: (written: number) => void,
  ): Promise<number> {
    const stop = new AbortController();
    const cancel = () => stop.abort();
    cancelled.addEventListener('abort', cancel);
    let silentSteps = 0;
    let listening: ReturnType<typeof setInterval> | undefined;
    return new Promise<number>((resolve, reject) => {
      listening = setInterval(() => {
        silentSteps += 1;
        if (silentSteps < MOST_SILENT_STEPS) return;
        clearInterval(listening);
        stop.abort();
        const silence = new SilenceError(`No byte for ${(MOST_SILENT_STEPS * SILENT_STEP_MS) / 1000} s`);
        void leave(loaded).then(() => reject(silence));
      }, SILENT_STEP_MS);
      const onProgress = (written: number, expected: number) => {
        if (stop.signal.aborted) return;
        silentSteps = 0;
        onBytes(written);
        order.onProgress?.(written, expected);
      };
      const loaded = load({ ...order, from, signal: stop.signal, onProgress });
      loaded.then(resolve, (error) => silentSteps < MOST_SILENT_STEPS && reject(error));
    }).finally(() => {
      clearInterval(listening);
      cancelled.removeEventListener('abort', cancel);
    });
  }

  /**
   * Timers stand still in a pocket. The first tries don't need them; the later ones wait until somebody looks at the app,
   * or the connection is another one, rather than be spent within a second on a line that is still dead.
   */
  function rest(tries: number, cancelled: AbortSignal): Promise<void> {
    if (tries < MOST_TRIES_UNSEEN) return pause(restMs(tries), device);
    return new Promise((resolve) => {
      const end = () => {
        clearTimeout(timer);
        unfollow();
        cancelled.removeEventListener('abort', end);
        resolve();
      };
      const timer = setTimeout(end, restMs(tries));
      const unfollow = connectivity.subscribe(end);
      cancelled.addEventListener('abort', end);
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
    let written = from;
    let longest = from;
    const noteBytes = (present: number) => {
      hasBegun = true;
      written = present;
    };
    for (let tries = 0; ; tries++) {
      // Perhaps while the bytes were counted.
      if (cancelled.aborted) throw new Error('Cancelled');
      try {
        const status = await watch({ ...order, etag, onBegin }, from, cancelled, noteBytes);
        if (onBegin && isBusy(status)) throw new BusyError(status);
        if (status !== OUTSIDE_OF_FILE || from === 0) return { status };
        from = 0;
      } catch (failure) {
        const error = toFileError(failure);
        // One that begins from nothing each time must not load without end.
        if (written > longest) {
          longest = written;
          tries = 0;
        }
        const isMisled = isWrongPart(error) && from > 0;
        if (error instanceof SilenceError) tries += SILENT_TRIES;
        // A film is worth its tries also when the line is dead, or the service busy, at its first byte.
        const isAnswer = isOtherFile(error) || error instanceof SilenceError;
        const isWorthIt = hasBegun || isMisled || (order.onBegin !== undefined && !isAnswer);
        const isHopeless = error instanceof NoRoomError || !isWorthIt || tries >= MOST_TRIES;
        if (isHopeless && error instanceof BusyError) return { status: error.status };
        if (isHopeless || cancelled.aborted) throw error;
        await rest(tries, cancelled);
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
          void leave(loaded).then(() => resolve(undefined));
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

class BusyError extends Error {
  constructor(readonly status: number) {
    super(`The service is busy (${status})`);
  }
}
