// Does nothing on Android and in the browser: only for iOS.
/**
 * One hosting service answers an episode's address with a redirect to the sound itself. The player of one platform does
 * not follow it reliably, so there it is followed beforehand: the engine plays the final address, keeps it for two hours,
 * and has the next episode's ready.
 */
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { createSource, type Observable } from '@/platform/observable';
import { isIOS } from '@/ui/metrics';

const HOSTING = { name: 'Podcast hosting', host: 'podcast-hosting.example' };
const LIFETIME_MS = 7_200_000; // the service's final addresses expire some time after that
const TIMEOUT_MS = 5_000;
const RETRY_MS = [2_000, 5_000, 10_000];

const isHosted = (uri: string | undefined): uri is string => Boolean(uri?.includes(HOSTING.host));

export interface Redirects {
  /** What the player is given for an address; undefined while that is being found out. Tells of each change. */
  readonly changes: Pick<Observable<number>, 'subscribe'>;
  playable(source: string | undefined): string | undefined;
  follow(session: {
    readonly source: string | undefined;
    readonly nextUri: string | undefined;
    readonly isPlaying: boolean;
  }): void;
  takeLoad(): void;
  /** What the player was given could not be played. */
  takeFailure(): void;
  close(): void;
}

const nothing = () => {};

const DIRECT: Redirects = {
  changes: { subscribe: () => nothing },
  playable: (source) => source,
  follow: nothing,
  takeLoad: nothing,
  takeFailure: nothing,
  close: nothing,
};

/** Asks for a single byte, and for no more than the head of the answer. */
function requestFinalAddress(uri: string): Promise<string> {
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    const fail = (how: string) => reject(new Error(`${HOSTING.name}: redirect resolution ${how}`));
    const timer = setTimeout(() => {
      fail('timed out');
      request.abort();
    }, TIMEOUT_MS);
    const readAddress = () => {
      const { responseURL } = request;
      if (!responseURL) fail('returned no URL');
      else if (responseURL === uri) fail('was not redirected');
      else resolve(responseURL);
      request.abort();
    };
    request.onreadystatechange = () => {
      if (request.readyState !== 2) return;
      clearTimeout(timer);
      // The address is there only when this event has been handled.
      queueMicrotask(readAddress);
    };
    request.onerror = () => {
      clearTimeout(timer);
      fail('failed');
    };
    request.open('GET', uri);
    request.responseType = 'arraybuffer';
    request.setRequestHeader('Range', 'bytes=0-0');
    request.send();
  });
}

export const createRedirects = (): Redirects => (isIOS ? followRedirects() : DIRECT);

function followRedirects(): Redirects {
  const changes = createSource(0);
  const resolved = new Map<string, { readonly url: string; readonly atMs: number }>();
  const failed = new Set<string>();
  /** When an address was last resolved; null while it is being resolved. */
  const probes = new Map<string, number | null>();
  /** Addresses that got a second resolution since they last loaded. */
  const renewed = new Set<string>();
  let source: string | undefined;
  let sourceSetAtMs = Date.now();
  let nextUri: string | undefined;
  let isPlaying = false;
  let failedAddress: string | undefined;
  let retry: { readonly uri: string; attempts: number } | undefined;
  let retryTimer: ReturnType<typeof setTimeout> | undefined;
  let refreshTimer: ReturnType<typeof setTimeout> | undefined;

  const tell = () => changes.set(changes.current() + 1);

  const playable = (uri: string | undefined) => {
    if (!isHosted(uri)) return uri;
    const resolution = resolved.get(uri);
    if (resolution && resolution.atMs > sourceSetAtMs - LIFETIME_MS) return resolution.url;
    return failed.has(uri) ? uri : undefined;
  };

  async function resolve(uri: string): Promise<void> {
    const probe = probes.get(uri);
    if (probe === null || (probe !== undefined && Date.now() - probe < LIFETIME_MS)) return;
    probes.set(uri, null);
    try {
      const url = await requestFinalAddress(uri);
      const atMs = Date.now();
      probes.set(uri, atMs);
      resolved.set(uri, { url, atMs });
      failed.delete(uri);
      if (retry?.uri === uri) endRetries();
      if (uri === nextUri) refreshInTime(uri);
    } catch (error) {
      probes.delete(uri);
      failed.add(uri);
      ErrorTracker.logError('Podcast redirect resolution failed', { uri, error });
      const delayMs = retry?.uri === uri ? RETRY_MS[retry.attempts] : undefined;
      if (retry && delayMs !== undefined) {
        retry.attempts++;
        retryTimer = setTimeout(() => void resolve(uri), delayMs);
      }
    }
    tell();
  }

  function endRetries(): void {
    clearTimeout(retryTimer);
    retry = undefined;
  }

  function resolveWithRetries(uri: string): void {
    endRetries();
    retry = { uri, attempts: 0 };
    void resolve(uri);
  }

  /** The next episode never waits for an address that has just expired. */
  function refreshInTime(uri: string): void {
    clearTimeout(refreshTimer);
    const resolution = resolved.get(uri);
    if (resolution) {
      refreshTimer = setTimeout(() => void resolve(uri), Math.max(0, resolution.atMs + LIFETIME_MS - Date.now()));
    }
  }

  return {
    changes,
    playable,
    follow(session) {
      if (session.source !== source) {
        source = session.source;
        sourceSetAtMs = Date.now();
        failedAddress = undefined;
        endRetries();
        if (isHosted(source)) void resolve(source);
      }
      if (session.isPlaying && !isPlaying && isHosted(source) && source === failedAddress) resolveWithRetries(source);
      isPlaying = session.isPlaying;
      if (session.nextUri !== nextUri) {
        nextUri = session.nextUri;
        clearTimeout(refreshTimer);
        if (isHosted(nextUri)) {
          void resolve(nextUri);
          refreshInTime(nextUri);
        }
      }
    },
    takeLoad() {
      if (source) renewed.delete(source);
      failedAddress = undefined;
    },
    takeFailure() {
      const address = playable(source);
      failedAddress = address;
      if (!isHosted(source) || !address) return;
      if (address === source) {
        resolveWithRetries(source);
      } else if (!renewed.has(source)) {
        renewed.add(source);
        if (probes.get(source) !== null) probes.delete(source);
        resolved.delete(source);
        void resolve(source);
        tell();
      }
    },
    close() {
      endRetries();
      clearTimeout(refreshTimer);
    },
  };
}
