import {
  addBreadcrumb,
  initialize,
  logHandledError,
  logMessage,
  type LogProperties as NativeLogProperties,
  setUserIdentifier,
} from '@embrace-io/react-native';
import {
  EmbraceNativeTracerProvider,
  endAsFailed,
  recordCompletedSpan,
  startView,
} from '@embrace-io/react-native-tracer-provider';
import type { Span as NativeSpan, Tracer as NativeTracer } from '@opentelemetry/api';
import type { Observability, Span, Tracer } from './types';

// Every span and tracer that callers hold was made here, so it is the SDK's own.
const nativeSpan = (span: Span) => span as NativeSpan;
const nativeTracer = (tracer: Tracer) => tracer as NativeTracer;

let tracer: Tracer | undefined;

export const observability: Observability = {
  start: ({ ios }) => initialize({ sdkConfig: { ios } }),
  tracer: (isStarted) => {
    if (!isStarted) return null;
    tracer ??= new EmbraceNativeTracerProvider({ setGlobalContextManager: true }).getTracer('vyk');
    return tracer;
  },
  logHandledError: (error, properties) => logHandledError(error, properties),
  logMessage: (message, severity, properties) => logMessage(message, severity, properties as NativeLogProperties),
  addBreadcrumb: (text) => addBreadcrumb(text),
  setUserIdentifier: (id) => setUserIdentifier(id),
  startView: (on, name) => startView(nativeTracer(on), name),
  recordCompletedSpan: (on, name, { parent, ...span }) =>
    recordCompletedSpan(nativeTracer(on), name, { ...span, parent: parent && nativeSpan(parent) }),
  endAsFailed: (span) => endAsFailed(nativeSpan(span)),
};
