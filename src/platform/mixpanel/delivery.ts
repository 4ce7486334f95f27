import type { Batch } from 'mixpanel-react-native/javascript/mixpanel-network';
import type { Http } from '../http/types';

const REQUEST_MS = 30_000;
/** The SDK looks at its queue every ten seconds; a service that is down is asked ever more rarely. */
const FIRST_REST_MS = 5_000;
const LONGEST_REST_MS = 300_000;
/** After a refused batch the SDK drops one event and tries the rest at once. */
const REFUSED_PAUSE_MS = 1_000;

interface Refusal extends Error {
  /** 400 makes the SDK drop the batch's first event; without it the batch stays as it is. */
  readonly code?: number;
}

const failure = (message: string, code?: number): Refusal => Object.assign(new Error(message), { code });

/**
 * Sends one batch. The SDK starts a new round every ten seconds, whether or not the last one has ended, and takes as
 * many events from its queue as it sent: two rounds with the same batch would deliver it twice and lose the next one.
 * So an endpoint has one batch under way, and rests after a failure.
 */
export function createDelivery(http: Http, now = () => Date.now()): (batch: Batch) => Promise<unknown> {
  const busy = new Set<string>();
  const rests = new Map<string, { readonly since: number; readonly ms: number }>();

  const send = async ({ endpoint, data, serverURL, useIPAddressForGeoLocation }: Batch): Promise<unknown> => {
    const answer = await http.request({
      url: `${serverURL}${endpoint}?ip=${Number(useIPAddressForGeoLocation)}`,
      method: 'POST',
      body: { form: { data: JSON.stringify(data) } },
      timeoutMs: REQUEST_MS,
    });
    if (!answer.ok) throw failure(answer.message);
    if (answer.status === 400) {
      await new Promise((resolve) => setTimeout(resolve, REFUSED_PAUSE_MS));
      throw failure('refused', 400);
    }
    // 0 means that the service has looked at the batch and left some of it out. Anything else, such as the page of a
    // hotel's network, comes from somebody who doesn't know of events.
    const verdict = answer.text.trim();
    if (answer.status !== 200 || (verdict !== '1' && verdict !== '0')) throw failure(`status ${answer.status}`);
    return Number(verdict);
  };

  return async (batch) => {
    const { endpoint } = batch;
    const rest = rests.get(endpoint);
    const restedMs = rest ? now() - rest.since : 0;
    // A clock that was set back ends the rest: it would last until the old time comes again.
    const isResting = rest !== undefined && restedMs >= 0 && restedMs < rest.ms;
    if (busy.has(endpoint) || isResting) throw failure('not now');
    busy.add(endpoint);
    try {
      const verdict = await send(batch);
      rests.delete(endpoint);
      return verdict;
    } catch (error) {
      if ((error as Refusal).code !== 400) {
        const ms = Math.min(rest ? rest.ms * 2 : FIRST_REST_MS, LONGEST_REST_MS);
        rests.set(endpoint, { since: now(), ms });
      }
      throw error;
    } finally {
      // Only after the SDK has taken the batch from its queue; until then another round would find it there.
      setTimeout(() => busy.delete(endpoint), 0);
    }
  };
}
