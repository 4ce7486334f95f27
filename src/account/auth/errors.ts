/** What can go wrong between the app and the auth service; `details` names the failure, `type` whose matter it is. */
import type { HttpAnswer } from '@/platform/http/types';

export const errorTypes = {
  /** The service refused the credentials, the sign-up or the session. */
  AUTH_ERROR: 'authError',
  /** The environment or the service does not allow the operation. */
  ENV_ERROR: 'envError',
  /** The service's answer is unusable. */
  REQUEST_ERROR: 'requestError',
} as const;
export type ErrorType = (typeof errorTypes)[keyof typeof errorTypes];

export const errorDetails = {
  BAD_CREDENTIALS: 'badCredentials',
  BAD_SIGNUP: 'badSignup',
  INVALID_JSON: 'invalidJson',
  NOT_IMPLEMENTED: 'notImplemented',
  NO_COOKIES: 'noCookies',
  NO_CORS: 'noCors',
  NO_FETCH: 'noFetch',
  NO_SESSION: 'noSession',
  NO_SIGNUP: 'noSignUp',
  SESSION_NOT_DESTROYED: 'sessionNotDestroyed',
  UNEXPECTED_RESPONSE: 'unexpectedResponse',
  UNAPPROVED_HOST: 'unapprovedHost',
} as const;
export type ErrorDetails = (typeof errorDetails)[keyof typeof errorDetails];

const { AUTH_ERROR, ENV_ERROR, REQUEST_ERROR } = errorTypes;

interface Kind {
  readonly type?: ErrorType;
  readonly details?: ErrorDetails;
}

export class WebApiError extends Error implements Kind {
  // Spelled out in every class: the names of classes don't survive the building of the app.
  override readonly name: string = 'WebApiError';
  readonly type?: ErrorType;
  readonly details?: ErrorDetails;

  constructor(message?: string, fields: Kind & Readonly<Record<string, unknown>> = {}) {
    super(`[VYK Auth WebAPI] ${message || 'An error occurred'}`);
    Object.assign(this, fields);
  }
}

/** A class of its own for a failure that has nothing more to tell. */
const plainError = (name: string, type: ErrorType, details: ErrorDetails) =>
  class extends WebApiError {
    override readonly name = name;

    constructor(message?: string) {
      super(message, { type, details });
    }
  };

/** A wrong e-mail address or password. */
export const CredentialsError = plainError('CredentialsError', AUTH_ERROR, errorDetails.BAD_CREDENTIALS);
export const NoSessionError = plainError('NoSessionError', AUTH_ERROR, errorDetails.NO_SESSION);
export const SessionNotDestroyedError = plainError(
  'SessionNotDestroyedError',
  AUTH_ERROR,
  errorDetails.SESSION_NOT_DESTROYED,
);
export const NoCookiesError = plainError('NoCookiesError', ENV_ERROR, errorDetails.NO_COOKIES);
export const NoCorsError = plainError('NoCorsError', ENV_ERROR, errorDetails.NO_CORS);
export const NoFetchError = plainError('NoFetchError', ENV_ERROR, errorDetails.NO_FETCH);
export const NoSignupError = plainError('NoSignupError', ENV_ERROR, errorDetails.NO_SIGNUP);

/** What the service says against each field of a sign-up. */
export interface ValidationMessages {
  readonly email?: unknown;
  readonly password?: unknown;
  readonly firstName?: unknown;
  readonly lastName?: unknown;
}

export class ValidationError extends WebApiError {
  override readonly name = 'ValidationError';
  readonly messages: ValidationMessages;

  constructor(message?: string, { messages = {} }: { readonly messages?: ValidationMessages } = {}) {
    super(message, { type: AUTH_ERROR, details: errorDetails.BAD_SIGNUP });
    this.messages = messages;
  }
}

export class UnapprovedHostError extends WebApiError {
  override readonly name = 'UnapprovedHostError';
  readonly hostname?: string;

  constructor(message?: string, { hostname }: { readonly hostname?: string } = {}) {
    super(message, { type: ENV_ERROR, details: errorDetails.UNAPPROVED_HOST });
    this.hostname = hostname;
  }
}

interface Answered {
  /** Holds personal data and form tokens: for the caller's eyes, never for a report. */
  readonly response?: HttpAnswer;
}

export class InvalidJsonError extends WebApiError {
  override readonly name = 'InvalidJsonError';
  readonly response?: HttpAnswer;

  constructor(message?: string, { response }: Answered = {}) {
    super(message, { type: REQUEST_ERROR, details: errorDetails.INVALID_JSON });
    this.response = response;
  }
}

export class UnexpectedResponseError extends WebApiError {
  override readonly name = 'UnexpectedResponseError';
  readonly response?: HttpAnswer;

  constructor(message?: string, { response }: Answered = {}) {
    super(message, { type: REQUEST_ERROR, details: errorDetails.UNEXPECTED_RESPONSE });
    this.response = response;
  }
}

export const errors = {
  WebApiError,
  CredentialsError,
  ValidationError,
  NoSessionError,
  SessionNotDestroyedError,
  NoCookiesError,
  NoCorsError,
  NoFetchError,
  NoSignupError,
  UnapprovedHostError,
  InvalidJsonError,
  UnexpectedResponseError,
} as const;
