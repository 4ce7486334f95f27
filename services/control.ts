import type { Line } from './http/send';
import { type Answer, json, refuse, type ServiceRequest, text } from './http/service';
import type { Changes } from './world/liveCatalogue';
import type { World } from './world/world';

/** One request that reached a service. */
export interface LoggedRequest {
  readonly time: number;
  readonly host: string;
  readonly method: string;
  readonly path: string;
  readonly query: Readonly<Record<string, string>>;
  readonly headers: Readonly<Record<string, string>>;
  /** JSON and forms as values, anything else as text. */
  readonly body: unknown;
  /** Absent while unanswered, and for one that was dropped. */
  status?: number;
}

/** What goes wrong, and where. The newest fault that fits a request holds. */
export interface Fault extends Line {
  /** "cdn" or the whole name; every host when left out. */
  readonly host?: string;
  /** A regular expression for the path with its query; every path when left out. */
  readonly path?: string;
  /** "GET", say; every method when left out. */
  readonly method?: string;
  readonly status?: number;
  /** Waits first; alone, the real answer follows. */
  readonly delayMs?: number;
  /** Cuts the connection without an answer. */
  readonly drop?: boolean;
  /** Text, or a value to send as JSON. */
  readonly body?: unknown;
  /** After so many requests the fault is gone. */
  readonly times?: number;
}

interface ActiveFault {
  readonly id: number;
  readonly fault: Fault;
  readonly path: RegExp;
  left: number;
}

const LONGEST_LOG = 5000;

const isHost = (wanted: string | null | undefined, host: string) =>
  !wanted || wanted === '*' || host === wanted || host.split('.')[0] === wanted;

export interface Control {
  log(request: LoggedRequest): void;
  /** The fault that a request meets, counted as used. */
  faultFor(request: Pick<LoggedRequest, 'host' | 'method'>, pathAndQuery: string): Fault | undefined;
  answer(request: ServiceRequest): Answer;
}

/** The lever behind the services for tests and people: what was asked, what shall fail, what is new. */
export function createControl(world: () => World, reset: () => void): Control {
  let requests: LoggedRequest[] = [];
  let faults: ActiveFault[] = [];
  let nextFault = 1;

  const actions: Readonly<Record<string, (request: ServiceRequest) => Answer>> = {
    'GET log': ({ query }) => {
      const path = new RegExp(query.get('path') ?? '');
      return json(requests.filter((each) => isHost(query.get('host'), each.host) && path.test(each.path)));
    },
    'DELETE log': () => {
      requests = [];
      return json({ ok: true });
    },
    'POST fault': (request) => {
      const fault = request.json as Fault;
      const active = { id: nextFault++, fault, path: new RegExp(fault.path ?? ''), left: fault.times ?? Infinity };
      faults.unshift(active);
      return json({ id: active.id });
    },
    // All of them, or one by its id.
    'DELETE fault': ({ query }) => {
      const id = query.get('id');
      faults = id ? faults.filter((each) => String(each.id) !== id) : [];
      return json({ ok: true });
    },
    'POST publish': (request) => {
      const { changes } = request.json;
      if (typeof changes !== 'object' || changes === null) return refuse(400, 'changes are missing');
      return json({ timestamp: world().catalogue.publish(changes as Changes).timestamp });
    },
    'POST reset': () => {
      requests = [];
      faults = [];
      reset();
      return json({ ok: true });
    },
  };

  return {
    log(request) {
      requests.push(request);
      if (requests.length > LONGEST_LOG) requests = requests.slice(LONGEST_LOG / 2);
    },
    faultFor({ host, method }, pathAndQuery) {
      const active = faults.find(
        ({ fault, path }) => isHost(fault.host, host) && (fault.method ?? method) === method && path.test(pathAndQuery),
      );
      if (!active) return undefined;
      active.left--;
      if (active.left <= 0) faults = faults.filter((each) => each !== active);
      return active.fault;
    },
    answer(request) {
      const name = request.path.replace(/^\/__control\//, '');
      const action = actions[`${request.method} ${name}`];
      if (!action) return refuse(404, `no such control; there are: ${Object.keys(actions).join(', ')}`);
      try {
        return action(request);
      } catch (error) {
        // A pattern that is no regular expression.
        return refuse(400, String(error));
      }
    },
  };
}

/** The answer that a fault gives in place of the real one, if any. */
export function faultAnswer({ status, body }: Fault): Answer | undefined {
  if (status === undefined && body === undefined) return undefined;
  if (typeof body === 'string') return text('text/plain', body, { status });
  return json(body ?? { error: 'fault' }, { status });
}
