/** The distance from "0" to its Arabic-Indic form. */
const OFFSET = 0x0660 - 0x0030;

export function toArabicIndicDigits(text: string): string {
  return text.replace(/[0-9]/g, (digit) => String.fromCharCode(digit.charCodeAt(0) + OFFSET));
}
