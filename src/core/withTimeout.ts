export interface Wait extends Promise<true> {
  /** The wait then never ends. */
  cancel(): void;
}

export function wait(milliseconds: number): Wait {
  let timer: ReturnType<typeof setTimeout>;
  const ended = new Promise<true>((resolve) => {
    timer = setTimeout(() => resolve(true), milliseconds);
  });
  return Object.assign(ended, { cancel: () => clearTimeout(timer) });
}

export const TIMED_OUT = Symbol('timed out');

/** The work's result, or `TIMED_OUT` when it takes longer; the work itself goes on. */
export async function withTimeout<T>(work: PromiseLike<T>, milliseconds: number): Promise<T | typeof TIMED_OUT> {
  const limit = wait(milliseconds);
  try {
    return await Promise.race([work, limit.then((): typeof TIMED_OUT => TIMED_OUT)]);
  } finally {
    limit.cancel();
  }
}
