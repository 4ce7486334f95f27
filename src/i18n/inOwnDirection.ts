import { getTextDirection, isolate } from '@/i18n/bidi';
import { isRTLLocale } from '@/i18n/locale';

/** A text in another script than the interface's, with its numbers and full stops where they belong. */
export function inOwnDirection(text: string): string {
  const direction = getTextDirection(text);
  return !direction || (direction === 'rtl') === isRTLLocale() ? text : isolate(text);
}
