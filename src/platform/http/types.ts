export type HttpBody =
  | { readonly json: unknown }
  | { readonly form: Readonly<Record<string, string>> }
  | { readonly text: string; readonly contentType?: string };

export interface HttpRequest {
  readonly url: string;
  readonly method?: 'GET' | 'HEAD' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';
  /** May hold an explicit `Cookie`. */
  readonly headers?: Readonly<Record<string, string>>;
  readonly body?: HttpBody;
  /** Covers the whole exchange, the reading of the body included. None when left out. */
  readonly timeoutMs?: number;
  /** The longest wait for the next piece of the answer, however long all of it takes. None when left out. */
  readonly silenceMs?: number;
  /** In characters: a good answer that is longer is given up as soon as that is known. Any length when left out. */
  readonly maxLength?: number;
  readonly signal?: AbortSignal;
  /** Whether the device's own cookies go along and new ones are kept; false when left out. */
  readonly cookies?: boolean;
  /** The answer neither comes from a cache nor goes into one. */
  readonly isUncached?: boolean;
}

/** Any answer of a server, whatever its status. */
export interface HttpAnswer {
  readonly ok: true;
  readonly status: number;
  /** Names in lower case. */
  readonly headers: Readonly<Record<string, string>>;
  /** All `Set-Cookie` values as one text, joined by ", "; empty when there are none. */
  readonly setCookie: string;
  readonly text: string;
  /** The text as it came in, where it came in parts: one of many megabytes takes long to put together. */
  readonly parts?: readonly string[];
  /** The address that answered, after redirects. */
  readonly url: string;
}

/** No answer: why. */
export interface HttpFailure {
  readonly ok: false;
  readonly reason: 'timeout' | 'unreachable' | 'noNetwork' | 'cancelled' | 'tooLarge';
  readonly message: string;
}

export interface Http {
  /** Never throws and never rejects. */
  request(request: HttpRequest): Promise<HttpAnswer | HttpFailure>;
}
