/**
 * Gives, for a language and a count, the plural forms to try in order. A base rule names one
 * category for a count without its sign; a wrapper puts "zero" before it for none and "other"
 * after it. The table at the end holds the wrapped rules by locale code, and the look-up takes the
 * first form that the catalogue has.
 */
export type PluralCategory = 'zero' | 'one' | 'two' | 'few' | 'many' | 'other';
/** The categories to try for a count, in order. */
export type PluralRule = (count: number) => readonly PluralCategory[];

export const PLURAL_CATEGORIES = ['zero', 'one', 'two', 'few', 'many', 'other'] as const;

type BaseRule = (n: number) => PluralCategory;

const between = (n: number, from: number, to: number) => n >= from && n <= to;

const arabic: BaseRule = (n) => {
  if (n === 0) return 'zero';
  if (n === 1) return 'one';
  if (n === 2) return 'two';
  // The last two digits decide: 110 leaves 10 and is few, 111 leaves 11 and is many, 102 leaves 2
  // and is other.
  if (between(n % 100, 3, 10)) return 'few';
  return between(n % 100, 11, 99) ? 'many' : 'other';
};

const hebrew: BaseRule = (n) => {
  if (n === 1) return 'one';
  if (n === 2) return 'two';
  return n > 10 && n % 10 === 0 ? 'many' : 'other';
};

/**
 * 21 passes, while 11 and 111 are held back by their last two digits; likewise 22 is few below,
 * but 12 is not.
 */
const isSlavicOne = (n: number) => n % 10 === 1 && n % 100 !== 11;
const isSlavicFew = (n: number) => between(n % 10, 2, 4) && !between(n % 100, 12, 14);

const russian: BaseRule = (n) => (isSlavicOne(n) ? 'one' : isSlavicFew(n) ? 'few' : 'many');
const polish: BaseRule = (n) => (n === 1 ? 'one' : isSlavicFew(n) ? 'few' : 'many');
const southSlavic: BaseRule = (n) => (isSlavicOne(n) ? 'one' : isSlavicFew(n) ? 'few' : 'other');
/**
 * Looks at the whole number, not its last digit, so 22 is "other" here.
 */
const czech: BaseRule = (n) => (n === 1 ? 'one' : between(n, 2, 4) ? 'few' : 'other');
const romanian: BaseRule = (n) => (n === 1 ? 'one' : n === 0 || between(n % 100, 2, 19) ? 'few' : 'other');
const upToOne: BaseRule = (n) => (n === 0 || n === 1 ? 'one' : 'other');
const oneOnly: BaseRule = (n) => (n === 1 ? 'one' : 'other');
const same: BaseRule = () => 'other';

/** None counts as "zero" first, wherever a text for it exists; "other" is always the last resort. */
const rule =
  (base: BaseRule): PluralRule =>
  (count) => {
    // The rules know no negative numbers; -1 is read as 1 and takes the singular.
    const n = Math.abs(count);
    return n === 0 ? ['zero', base(0), 'other'] : [base(n), 'other'];
  };

export const pluralization: Readonly<Record<string, PluralRule>> = {
  ar: rule(arabic),
  ca: rule(oneOnly),
  cs: rule(czech),
  de: rule(oneOnly),
  el: rule(oneOnly),
  en: rule(oneOnly),
  es: rule(oneOnly),
  fr: rule(upToOne),
  he: rule(hebrew),
  hi: rule(upToOne),
  hr: rule(southSlavic),
  hu: rule(oneOnly),
  id: rule(same),
  it: rule(oneOnly),
  ja: rule(same),
  kk: rule(oneOnly),
  ko: rule(same),
  nl: rule(oneOnly),
  pl: rule(polish),
  pt: rule(oneOnly),
  'pt-br': rule(upToOne),
  ro: rule(romanian),
  ru: rule(russian),
  sr: rule(southSlavic),
  sv: rule(oneOnly),
  th: rule(same),
  tr: rule(oneOnly),
  vi: rule(same),
  'zh-cn': rule(same),
  'zh-tw': rule(same),
};
