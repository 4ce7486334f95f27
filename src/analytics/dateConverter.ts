/** The ISO text of a date, a text, milliseconds since 1970 or an object that converts itself; else nothing. */
export function mixpanelDateConverter(value: unknown): string | undefined {
  if (!value) return undefined;
  if (typeof value === 'string' || typeof value === 'number') return isoText(new Date(value));
  return typeof value === 'object' ? isoText(value) : undefined;
}

function isoText(value: object): string | undefined {
  if (!('toISOString' in value) || typeof value.toISOString !== 'function') return undefined;
  try {
    const text: unknown = value.toISOString();
    return typeof text === 'string' ? text : undefined;
  } catch {
    return undefined; // no valid time
  }
}
