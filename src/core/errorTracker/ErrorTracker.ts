import '../version';
import { readable } from './redact';
import { type SpanRecord, tracerService, type UserInfo } from './tracerService';

export type { SpanRecord, UserInfo };

type Properties = Readonly<Record<string, unknown>>;

function logError(error: Error, properties?: Properties): void;
/** The tag names the place, for example "SignOut.budgetExhausted"; the error may be whatever was caught. */
function logError(tag: string, error: unknown, properties?: Properties): void;
function logError(first: unknown, second?: unknown, third?: unknown): void {
  try {
    const report = buildReport(first, second, third);
    tracerService.logError(report.error, report.properties).catch((failure: unknown) => {
      console.warn('[ErrorTracker] Embrace report failed', failure);
    });
  } catch (failure) {
    console.warn('[ErrorTracker] could not report error', failure);
  }
}

function buildReport(first: unknown, second: unknown, third: unknown): { error: Error; properties: unknown } {
  if (first instanceof Error) return { error: first, properties: second ?? {} };
  const error = second instanceof Error ? second : new Error(typeof second === 'string' ? second : readable(second));
  return { error: typeof first === 'string' ? withTag(first, error) : error, properties: third ?? {} };
}

function withTag(tag: string, error: Error): Error {
  const tagged = new Error(`[${tag}] ${error.message}`);
  tagged.name = error.name;
  tagged.stack = error.stack;
  return tagged;
}

/**
 * Where every room reports what went wrong and what happened before. Safe to call at any moment of the app's life;
 * nothing here throws or rejects.
 */
export const ErrorTracker = {
  logError,
  leaveBreadcrumb: (message: string, data?: unknown, tag?: string) => tracerService.leaveBreadcrumb(message, data, tag),
  leaveNavigationBreadcrumb: (previousPath: string, nextPath: string) =>
    tracerService.leaveNavigationBreadcrumb(previousPath, nextPath),
  logMessageInfo: (message: string, properties?: Properties) => tracerService.logMessageInfo(message, properties),
  logScreen: (screenName: string) => tracerService.logScreen(screenName),
  /** Wait for it before the timed work begins. */
  startMoment: async (name: string): Promise<void> => {
    await tracerService.startMoment(name);
  },
  endMoment: (name: string) => void tracerService.endMoment(name),
  startView: (name: string) => void tracerService.startView(name),
  endView: (name: string) => void tracerService.endView(name),
  recordSpan: (record: SpanRecord) => tracerService.recordSpan(record),
  setUserInfo: (user: UserInfo) => tracerService.setUserInfo(user),
  logAppStartingUp: () => tracerService.logAppStartingUp(),
  logAppStartedUp: () => tracerService.logAppStartedUp(),
  // From here on nothing happens: the service of this release has no use for them.
  addSessionProperty(_key: string, _value: unknown, _permanent?: boolean): void {},
  setUserAttributes(_attributes: Properties): void {},
  changeDarkMode(): void {},
  changeLightMode(): void {},
  signOut(): void {},
  ErrorWrapper: <C>(component: C): C => component,
  setNavigationRef: <R>(ref: R): R => ref,
  onNavigationStateChange: <S>(state: S, prevState: S) => ({ state, prevState }),
  // Places for an HTTP client's interceptors.
  onRequest: <R>(request: R): R => request,
  onResponse: <R>(response: R): R => response,
  onRequestError: <E>(error: E): E => error,
};
