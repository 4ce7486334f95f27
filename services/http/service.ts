import type { World } from '../world/world';
import type { Body } from './body';

/** A request as a service sees it. */
export interface ServiceRequest {
  readonly method: string;
  /** The whole host name that the app asked for. */
  readonly host: string;
  readonly path: string;
  /** What the `:names` of the route's path matched. */
  readonly params: Readonly<Record<string, string>>;
  readonly query: URLSearchParams;
  /** Names in lower case. */
  readonly headers: Readonly<Record<string, string>>;
  readonly cookies: Readonly<Record<string, string>>;
  readonly text: string;
  /** The JSON body; an empty object when there is none. */
  readonly json: Readonly<Record<string, unknown>>;
  readonly form: URLSearchParams;
}

export interface Answer {
  /** 200 when left out. */
  readonly status?: number;
  readonly headers?: Readonly<Record<string, string>>;
  readonly setCookies?: readonly string[];
  readonly body?: string | Body;
}

/** Gives no answer where it finds nothing: the caller then gets a 404. */
export type Handler = (request: ServiceRequest, world: World) => Answer | undefined | Promise<Answer | undefined>;

export interface Route {
  readonly method: string;
  readonly pattern: RegExp;
  readonly handle: Handler;
}

/**
 * One row of a service: `route('GET', '/v1/videos/:id', …)`. `:name` stands for one step of the path, a final `*` for
 * any rest. GET answers HEAD too.
 */
export function route(method: string, path: string, handle: Handler): Route {
  const pattern = path
    .replace(/[.+?^${}()|[\]\\]/g, '\\$&')
    .replace(/:(\w+)/g, '(?<$1>[^/]+)')
    .replace(/\*$/, '.*');
  return { method, pattern: new RegExp(`^${pattern}$`), handle };
}

export function json(value: unknown, rest: Omit<Answer, 'body'> = {}): Answer {
  return {
    ...rest,
    headers: { 'content-type': 'application/json; charset=utf-8', ...rest.headers },
    body: JSON.stringify(value),
  };
}

export function text(type: string, body: string, rest: Omit<Answer, 'body'> = {}): Answer {
  return { ...rest, headers: { 'content-type': `${type}; charset=utf-8`, ...rest.headers }, body };
}

export const refuse = (status: number, error: string): Answer => json({ error }, { status });
