import { uncaughtErrors } from '@/platform/uncaughtErrors';
import { ErrorTracker } from './errorTracker/ErrorTracker';
import { redactingJson } from './errorTracker/redact';

const COMPONENT = 'UnhandledJSException';

/** Without secrets: a failed request is often thrown as it is, with its headers. */
function asText(thrown: unknown): string {
  if (!thrown) return '';
  try {
    return redactingJson(thrown) ?? '';
  } catch (failure) {
    return failure instanceof Error ? failure.message : String(failure);
  }
}

function ownKeys(thrown: unknown): string[] {
  if (thrown === undefined || thrown === null) return ['noKeys'];
  return typeof thrown === 'object' ? Object.keys(thrown) : [];
}

function toReport(thrown: unknown, isFatal: boolean): Error {
  if (thrown instanceof Error) return thrown;
  if (thrown === undefined) {
    return new Error(`Error is undefined! (isFatal=${isFatal}, handlerStack=${new Error().stack})`);
  }
  return new Error(asText(thrown));
}

async function handle(thrown: unknown, isFatal: boolean): Promise<void> {
  const error = toReport(thrown, isFatal);
  ErrorTracker.logError(error, {
    context: {
      errorType: typeof thrown,
      errorKeys: ownKeys(thrown),
      errorMessage: error.message,
      errorAsString: asText(thrown),
      severity: isFatal ? 'fatal' : 'error',
      component: COMPONENT,
      originalError: thrown,
    },
  });
  throw error; // reported, not solved: a browser's console shows it too
}

/** Reports what no code caught. */
export const ExceptionHandler = {
  init(): void {
    uncaughtErrors.handle(handle);
  },
};
