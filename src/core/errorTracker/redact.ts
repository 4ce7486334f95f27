/** Keeps secrets out of what leaves the device with an error report. */

const SENSITIVE_KEY = /email|password|passwd|token|secret|cookie|authorization|session|credential|headers|^_body/i;
const URL_WITH_QUERY = /(https?:\/\/[^\s?#"']+)\?[^\s#"']*/g;
const REDACTED = '[redacted]';

const redactUrls = (text: string) => text.replace(URL_WITH_QUERY, (_, address: string) => `${address}?${REDACTED}`);

/** An error has no members that JSON would show; these are the ones worth reading. */
function errorRecord(error: Error) {
  const { name, message, status, response, problem, code } = error as Error & Record<string, unknown>;
  const responseStatus = (response as { status?: unknown } | null | undefined)?.status;
  return { name, message, status: status ?? responseStatus, problem, code };
}

function plainText(value: unknown): string {
  try {
    return String(value);
  } catch {
    return Object.prototype.toString.call(value); // an object that can't be turned into text
  }
}

function replacer(this: unknown, key: string, value: unknown): unknown {
  if (SENSITIVE_KEY.test(key)) return REDACTED;
  // An error may bring its own JSON form, with the whole request in it; the original stands in the holder.
  const original = (this as Record<string, unknown>)[key];
  if (original instanceof Error) return errorRecord(original);
  return typeof value === 'string' ? redactUrls(value) : value;
}

/** JSON without secrets at any depth; undefined where JSON has nothing to say. Throws as JSON does. */
export function redactingJson(value: unknown): string | undefined {
  return JSON.stringify(value, replacer);
}

/** Any value as a text that a person can read, without secrets. Never throws. */
export function readable(value: unknown): string {
  if (typeof value === 'string') return redactUrls(value);
  try {
    return redactingJson(value) ?? plainText(value);
  } catch {
    return redactUrls(plainText(value));
  }
}

/** The properties of an error report, each value a text; undefined when there are none. */
export function redactProperties(properties: unknown): Record<string, string> | undefined {
  if (properties === undefined || properties === null) return undefined;
  if (typeof properties !== 'object' || Array.isArray(properties) || properties instanceof Error) {
    return { extra: readable(properties) };
  }
  const entries = Object.entries(properties);
  if (entries.length === 0) return undefined;
  return Object.fromEntries(entries.map(([key, value]) => [key, SENSITIVE_KEY.test(key) ? REDACTED : readable(value)]));
}

/** Whatever was thrown, as an error that can be reported. */
export function toError(thrown: unknown): Error {
  if (thrown instanceof Error) return thrown;
  return new Error(typeof thrown === 'string' ? thrown : readable(thrown));
}
