import { toArabicIndicDigits } from '@/i18n/digits';
import { getCurrentLocale } from '@/i18n/locale';

const SUFFIXES = ['', 'K', 'M', 'B'] as const;

const toOneDecimal = (value: number) => Math.round(value * 10) / 10;

/** A large count in little room: "999", "1.2K", "1M". The rounded value decides the step, so nothing reads "1000K". */
export function numberPrettier(count: number | string | null | undefined): string {
  let value = Number.parseFloat(String(count)) || 0;
  let step = 0;
  while (toOneDecimal(value) >= 1000 && step < SUFFIXES.length - 1) {
    value /= 1000;
    step += 1;
  }
  const text = `${toOneDecimal(value)}${SUFFIXES[step]}`;
  return getCurrentLocale() === 'ar' ? toArabicIndicDigits(text) : text;
}

export default numberPrettier;
