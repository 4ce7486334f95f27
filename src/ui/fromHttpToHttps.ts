/** The address over a secure connection; the empty text for anything that is no address. */
export function fromHttpToHttps(value: unknown): string {
  return typeof value === 'string' ? value.replace('http://', 'https://') : '';
}
