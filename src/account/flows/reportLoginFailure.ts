import { WebApiError } from '@/account/auth/errors';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { toError } from '@/core/toError';

/** What a report may tell of a failure: its answer would bring along the address of the user and a form token. */
export function describeFailure(error: unknown): Readonly<Record<string, unknown>> {
  if (!(error instanceof WebApiError)) return {};
  const { response } = error as { readonly response?: { readonly status: number } };
  return { class: error.name, code: error.details, status: response?.status };
}

export function reportLoginFailure(error: unknown, properties: Readonly<Record<string, unknown>> = {}): void {
  const reported = toError(error);
  ErrorTracker.logError(reported, { ...properties, ...describeFailure(error) });
}
