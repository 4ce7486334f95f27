import { http } from '@/platform/http';
import type { HttpBody, HttpFailure, HttpRequest } from '@/platform/http/types';

/** What became of a request that did not succeed. */
export type HttpProblem =
  | 'CLIENT_ERROR'
  | 'SERVER_ERROR'
  | 'TIMEOUT_ERROR'
  | 'CONNECTION_ERROR'
  | 'NETWORK_ERROR'
  | 'CANCEL_ERROR'
  | 'UNKNOWN_ERROR';

/** The outcome of one request to any of the maker's REST services; requests never throw. */
export interface ApiResponse<T = unknown> {
  /** An answer with a status from 200 to 299. */
  readonly ok: boolean;
  /** Absent, like `data` and `headers`, when no answer came. */
  readonly status?: number;
  /** Absent when `ok`. */
  readonly problem?: HttpProblem;
  /** The body, as JSON where it is JSON, else as text; error answers keep theirs. */
  readonly data?: T;
  readonly headers?: Readonly<Record<string, string>>;
}

export interface RestRequest {
  readonly method?: HttpRequest['method'];
  /** Behind the client's base address. */
  readonly path: string;
  readonly headers?: Readonly<Record<string, string>>;
  readonly body?: HttpBody;
  /** In place of the client's own. */
  readonly timeoutMs?: number;
  readonly signal?: AbortSignal;
  /** Reads a successful body in place of the usual JSON parsing, for bodies too large to parse in one go. */
  readonly readBody?: (parts: readonly string[]) => unknown;
}

export interface RestClientSettings {
  readonly baseUrl: string;
  /** Sent with every request; a request's own headers win. */
  readonly headers?: Readonly<Record<string, string>>;
  readonly timeoutMs?: number;
  /** For large answers: limits each wait for their next piece, not the whole. */
  readonly silenceMs?: number;
}

export interface RestClient {
  readonly settings: RestClientSettings;
  request<T = unknown>(request: RestRequest): Promise<ApiResponse<T>>;
}

const PROBLEM_OF_FAILURE: Readonly<Record<HttpFailure['reason'], HttpProblem>> = {
  timeout: 'TIMEOUT_ERROR',
  unreachable: 'CONNECTION_ERROR',
  noNetwork: 'NETWORK_ERROR',
  cancelled: 'CANCEL_ERROR',
  tooLarge: 'CONNECTION_ERROR',
};

function problemOfStatus(status: number): HttpProblem {
  if (status >= 400 && status < 500) return 'CLIENT_ERROR';
  if (status >= 500 && status < 600) return 'SERVER_ERROR';
  return 'UNKNOWN_ERROR';
}

function jsonOrText(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}

export function createRestClient(settings: RestClientSettings): RestClient {
  return {
    settings,
    async request<T>({ path, headers, timeoutMs, readBody, ...request }: RestRequest) {
      const answer = await http.request({
        ...request,
        url: settings.baseUrl + path,
        headers: { ...settings.headers, ...headers },
        timeoutMs: timeoutMs ?? settings.timeoutMs,
        silenceMs: settings.silenceMs,
      });
      if (!answer.ok) return { ok: false, problem: PROBLEM_OF_FAILURE[answer.reason] };
      const { status, headers: answered, text, parts = [text] } = answer;
      const ok = status >= 200 && status < 300;
      try {
        const data = (ok && readBody ? await readBody(parts) : jsonOrText(text)) as T;
        return ok
          ? { ok, status, data, headers: answered }
          : { ok, status, problem: problemOfStatus(status), data, headers: answered };
      } catch {
        return { ok: false, status, problem: 'UNKNOWN_ERROR', headers: answered };
      }
    },
  };
}

/** Every REST client passes here once, right after it was made: the one place to watch their requests from. */
export function httpMonitors(_client: RestClient): void {}
