const LINE = 1000;
const TEXT = 20_000;

/** Letters that no real text of a field comes near. A title of 100,000 letters without a blank stops every screen that draws it. */
const LONGEST: Readonly<Record<string, number>> = {
  title: LINE,
  name: LINE,
  endonym: LINE,
  speakerName: LINE,
  context: LINE,
  description: TEXT,
  bio: TEXT,
};

/** The value of a field from outside, cut where no real one is that long. */
export function possibleText<T>(field: string, value: T): T | string {
  const longest = LONGEST[field];
  if (typeof value !== 'string' || longest === undefined || value.length <= longest) return value;
  return value.slice(0, longest).replace(/[\uD800-\uDBFF]$/, ''); // no half of a letter that takes two places
}
