// What tests and people at the browser's console find as `window.__platform`. Every facility of the browser side adds
// its switches here and records what a page cannot really do. A production build offers none of it.
import { channel } from './channel';

export interface RecordedCall {
  readonly facility: string;
  readonly operation: string;
  readonly arguments: readonly unknown[];
}

type Fault = 'error' | 'hang';
type Switch = (...values: never[]) => unknown;

const isEnabled = channel !== 'production';
const FAULTS_KEY = 'platform.faults';

/** Everything recorded since the page was opened, oldest first. */
export const calls: RecordedCall[] = [];
const switches: Record<string, unknown> = { calls };
const faults = takeFaults();

/** Notes a call whose effect a browser cannot show, such as a vibration. */
export function recordCall(facility: string, operation: string, args: readonly unknown[] = []): void {
  if (isEnabled) calls.push({ facility, operation, arguments: args });
}

/** Adds `window.__platform[name]`. */
export function addSwitch(name: string, action: Switch): void {
  if (isEnabled) switches[name] = action;
}

/** A value from the page's address at load: `/app?model=Tablet` answers "Tablet" for "model". */
export function overrideOf(name: string): string | undefined {
  if (!isEnabled || typeof location === 'undefined') return undefined;
  return new URLSearchParams(location.search).get(name) ?? undefined;
}

/** To be awaited at the start of an operation that may fail: rejects or never settles where a test asked for it. */
export async function passFault(facility: string, operation: string): Promise<void> {
  const fault = faults[`${facility}.${operation}`];
  if (fault === 'error') throw new Error(`${facility}.${operation} failed, as asked for`);
  if (fault === 'hang') await new Promise(() => {});
}

/** Holds for the whole of the next start, and for that one alone. Node has no next start: there it holds at once. */
function fail(facility: string, operation: string, fault: Fault): void {
  const name = `${facility}.${operation}`;
  if (typeof localStorage === 'undefined') faults[name] = fault;
  else localStorage.setItem(FAULTS_KEY, JSON.stringify({ ...readFaults(), [name]: fault }));
}

function readFaults(): Record<string, Fault> {
  return JSON.parse(localStorage.getItem(FAULTS_KEY) ?? '{}');
}

function takeFaults(): Record<string, Fault> {
  if (!isEnabled || typeof window === 'undefined' || typeof localStorage === 'undefined') return {};
  const taken = readFaults();
  localStorage.removeItem(FAULTS_KEY);
  return taken;
}

addSwitch('fail', fail);
if (isEnabled && typeof window !== 'undefined') Object.assign(window, { __platform: switches });
