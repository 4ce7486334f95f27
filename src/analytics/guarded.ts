import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';

/**
 * The one place where analytics fails: every call from outside runs in here, so that neither an unready client nor its
 * service ever stops what the user does. Fulfils with nothing when the work failed.
 */
export async function guarded<R>(
  tag: string,
  work: () => R,
  details?: Readonly<Record<string, unknown>>,
): Promise<Awaited<R> | undefined> {
  try {
    return await work();
  } catch (failure) {
    ErrorTracker.logError(tag, failure, details);
    return undefined;
  }
}

/**
 * The same for what only has to be begun: fulfils at once. A device whose storage hangs would otherwise hold up whoever
 * waits for the event of a like.
 */
export async function detached(
  tag: string,
  work: () => unknown,
  details?: Readonly<Record<string, unknown>>,
): Promise<void> {
  void guarded(tag, work, details);
}
