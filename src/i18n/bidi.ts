const FIRST_STRONG_ISOLATE = '\u2068';
const POP_DIRECTIONAL_ISOLATE = '\u2069';
const RIGHT_TO_LEFT_MARK = '\u200f';

const RTL = '\u200f\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufeff';
const LTR = '\u200eA-Za-z\u00c0-\u02af\u0370-\u058f\u1e00-\u1fff\u3040-\u9fff\uac00-\ud7af';
const FIRST_STRONG = new RegExp(`([${RTL}])|[${LTR}]`);

/** Keeps a text inside another one in its own direction. */
export function isolate(text: string | null | undefined): string {
  return text ? FIRST_STRONG_ISOLATE + text + POP_DIRECTIONAL_ISOLATE : '';
}

/** The direction of the first letter that has one. */
export function getTextDirection(text: string | null | undefined): 'rtl' | 'ltr' | undefined {
  const match = text ? FIRST_STRONG.exec(text) : null;
  if (!match) return undefined;
  return match[1] ? 'rtl' : 'ltr';
}

/** Makes a paragraph read from the right even when it begins with a foreign word. */
export function rtlParagraph(text: string, isRtl: boolean): string {
  return isRtl && !text.startsWith(RIGHT_TO_LEFT_MARK) ? RIGHT_TO_LEFT_MARK + text : text;
}
