import { getTextDirection, isolate } from '@/i18n/bidi';
import { isRTLLocale } from '@/i18n/locale';

/** A text in another script than the interface's, with its numbers and full stops where they belong. */
export function inOwnDirection(text: string): string {
  const direction = getTextDirection(text);
  return !direction || (direction === 'rtl') === isRTLLocale() ? text : isolate(text);
}

/**
 * The same for a text that stands by itself, as a style: full stops are at its end, and where it is too long its end is
 * cut, not its beginning. It stays at the side where the reader begins.
 */
export function styleInOwnDirection(text: string | undefined) {
  const writingDirection = text ? getTextDirection(text) : undefined;
  if (!writingDirection || (writingDirection === 'rtl') === isRTLLocale()) return undefined;
  return { writingDirection, textAlign: isRTLLocale() ? 'right' : 'left' } as const;
}
