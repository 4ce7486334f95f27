import { HOSTS } from './hosts';
import { page } from './page';

const PATIENCE_MS = 1_000;

/** The SDKs of outside services gather what they are told: sending it must cost neither a start nor a tap. */
const pageIsIdle = () =>
  new Promise<unknown>((resolve) => {
    if ('requestIdleCallback' in globalThis) requestIdleCallback(resolve, { timeout: PATIENCE_MS });
    else setTimeout(resolve, PATIENCE_MS); // an older browser
  });

/** One call of an SDK, as one JSON record to its service. Nobody has to wait for it, and a lost one is lost. */
export async function tellSdk(service: string, record: Readonly<Record<string, unknown>>): Promise<boolean> {
  if (!page) return false;
  try {
    const body = JSON.stringify(record);
    await pageIsIdle();
    const headers = { 'Content-Type': 'application/json' };
    return (await fetch(`${HOSTS.sdk}/${service}`, { method: 'POST', headers, body })).ok;
  } catch {
    return false;
  }
}
