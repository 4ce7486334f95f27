import { toError } from '@/core/toError';
import { ErrorTracker } from '../errorTracker/ErrorTracker';

/**
 * The stores start the start-up's steps by name; the shell, which knows the steps, injects them. So the stores need
 * not know the shell.
 */
export type StartupHandlerName = 'initialization' | 'startup' | 'syncAnalyticsProfile';
export type StartupHandlers = Readonly<Partial<Record<StartupHandlerName, () => unknown>>>;

const COMPONENT = 'appAvailabilityStoreBridge.runStartupHandler';
/** "startup" is missing on purpose: it guards itself, and each request has to start a run. */
const SINGLE_FLIGHT: ReadonlySet<StartupHandlerName> = new Set(['initialization', 'syncAnalyticsProfile']);

let table: StartupHandlers = {};
const inFlight = new Map<StartupHandlerName, Promise<void>>();

/** Replaces the whole table. */
export function setStartupHandlers(handlers: StartupHandlers): void {
  table = handlers;
}

/** Always fulfils; a failure is reported. */
export function runStartupHandler(name: StartupHandlerName): Promise<void> {
  const running = inFlight.get(name);
  if (running) return running;

  const handler = table[name];
  if (!handler) {
    const message = `[appAvailabilityStoreBridge] ${name} could not run: no handler injected`;
    ErrorTracker.logError(new Error(message), { component: COMPONENT, name });
    return Promise.resolve();
  }

  const run = settle(name, handler);
  if (!SINGLE_FLIGHT.has(name)) return run;
  const entry = run.then(() => {
    inFlight.delete(name);
  });
  inFlight.set(name, entry);
  return entry;
}

async function settle(name: StartupHandlerName, handler: () => unknown): Promise<void> {
  try {
    await handler();
  } catch (failure) {
    const error = toError(failure);
    ErrorTracker.logError(error, { component: COMPONENT, name });
  }
}
