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
import { ofService } from '../ofService';
import type { Observability, Span, Tracer } from './types';

// Every span and tracer that callers hold was made here, so it is the SDK's own.
const nativeSpan = (span: Span) => span as NativeSpan;
const nativeTracer = (tracer: Tracer) => tracer as NativeTracer;

let tracer: Tracer | undefined;

const service: Observability = {
  start: ({ ios }) => initialize({ sdkConfig: { ios } }),
  tracer: (isStarted) => {
    if (!isStarted) return null;
    // Made at the first call after the start and shared from then on, so the global context
    // manager is set by one provider only.
    tracer ??= new EmbraceNativeTracerProvider({ setGlobalContextManager: true }).getTracer('vyk');
    return tracer;
  },
  logHandledError: (error, properties) => logHandledError(error, properties),
  logMessage: (message, severity, properties) => logMessage(message, severity, properties as NativeLogProperties),
  addBreadcrumb: (text) => addBreadcrumb(text),
  setUserIdentifier: (id) => setUserIdentifier(id),
  startView: (on, name) => startView(nativeTracer(on), name),
  // `parent` is taken out of the rest so that it can go in as the SDK's own type; it stays
  // undefined for a span without one.
  recordCompletedSpan: (on, name, { parent, ...span }) =>
    recordCompletedSpan(nativeTracer(on), name, { ...span, parent: parent && nativeSpan(parent) }),
  endAsFailed: (span) => endAsFailed(nativeSpan(span)),
};

const nothing = async () => {};
/** Nobody has a tracer to call these with. */
const withoutTracer = () => {
  throw new Error('no tracer without the service');
};

export const observability = ofService('Observability', process.env.EXPO_PUBLIC_EMBRACE_APP_ID, service, {
  start: async () => false,
  tracer: () => null,
  logHandledError: nothing,
  logMessage: nothing,
  addBreadcrumb: nothing,
  setUserIdentifier: nothing,
  startView: withoutTracer,
  recordCompletedSpan: withoutTracer,
  endAsFailed: withoutTracer,
});
