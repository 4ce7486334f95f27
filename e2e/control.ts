import type { Fault, LoggedRequest } from '../services/control';
import type { Changes } from '../services/world/liveCatalogue';

export interface ControlClient {
  /** Requests that reached a service, oldest first; `path` is a regular expression. */
  log(host?: string, path?: string): Promise<readonly LoggedRequest[]>;
  clearLog(): Promise<void>;
  fault(fault: Fault): Promise<void>;
  clearFaults(): Promise<void>;
  /** A new version of the catalogue; its time stamp. */
  publish(changes: Changes): Promise<number>;
  reset(): Promise<void>;
  /** The properties of each analytics event of this name, oldest first; one that was delivered twice counts once. */
  events(name: string): Promise<readonly Readonly<Record<string, unknown>>[]>;
}

interface AnalyticsEvent {
  readonly event: string;
  readonly properties: Readonly<Record<string, unknown>>;
}

export function controlOf(baseUrl: string): ControlClient {
  const ask = async (method: string, action: string, body?: unknown) => {
    // On a busy machine the server may give up a kept connection just as it is used again.
    const headers = { connection: 'close' };
    const answer = await fetch(`${baseUrl}/__control/${action}`, { method, headers, body: JSON.stringify(body) });
    if (!answer.ok) throw new Error(`${method} ${action}: ${answer.status} ${await answer.text()}`);
    return answer.json();
  };
  const log = (host = '', path = ''): Promise<readonly LoggedRequest[]> =>
    ask('GET', `log?${new URLSearchParams({ host, path })}`);
  return {
    log,
    clearLog: () => ask('DELETE', 'log'),
    fault: (fault) => ask('POST', 'fault', fault),
    clearFaults: () => ask('DELETE', 'fault'),
    publish: async (changes) => (await ask('POST', 'publish', { changes })).timestamp,
    reset: () => ask('POST', 'reset'),
    async events(name) {
      const batches = await log('events', '^/track/');
      const events = batches.flatMap(({ body }): readonly AnalyticsEvent[] =>
        JSON.parse((body as Readonly<Record<string, string>>).data ?? '[]'),
      );
      const named = events.filter(({ event }) => event === name).map(({ properties }) => properties);
      return [...new Map(named.map((properties) => [properties.$insert_id, properties])).values()];
    },
  };
}
