/** Milliseconds since the epoch. */
export type Timestamp = number;
export type SpanAttributes = Readonly<Record<string, string | number | boolean>>;

/** The part of OpenTelemetry's tracing interface that the app uses. */
export interface Span {
  setAttribute(key: string, value: string | number | boolean): unknown;
  addEvent(name: string, attributes: SpanAttributes, time: Timestamp): unknown;
  setStatus(status: { readonly code: typeof STATUS_ERROR; readonly message?: string }): unknown;
  /** Now when no time is given. */
  end(endTime?: Timestamp): void;
}

export interface SpanOptions {
  readonly startTime?: Timestamp;
  readonly attributes?: SpanAttributes;
}

export interface Tracer {
  startSpan(name: string, options?: SpanOptions): Span;
}

/** OpenTelemetry's code for a span that went wrong. */
export const STATUS_ERROR = 2;

export type LogProperties = Readonly<Record<string, unknown>>;

export interface ObservabilitySettings {
  /** Read on iOS only; Android takes its settings from the native project. */
  readonly ios: { readonly appId: string; readonly disableNetworkSpanForwarding: boolean };
}

/** The service that collects errors, breadcrumbs and spans. */
export interface Observability {
  /** Whether the service's SDK runs. */
  start(settings: ObservabilitySettings): Promise<boolean>;
  /** null while the SDK has not started. */
  tracer(isStarted: boolean): Tracer | null;
  logHandledError(error: Error, properties?: Readonly<Record<string, string>>): Promise<unknown>;
  logMessage(message: string, severity: 'info', properties?: LogProperties): Promise<unknown>;
  addBreadcrumb(text: string): Promise<unknown>;
  setUserIdentifier(id: string): Promise<unknown>;
  /** A span of the kind that stands for a screen. */
  startView(tracer: Tracer, name: string): Span;
  recordCompletedSpan(
    tracer: Tracer,
    name: string,
    span: SpanOptions & { readonly parent?: Span; readonly endTime: Timestamp },
  ): void;
  endAsFailed(span: Span): void;
}
