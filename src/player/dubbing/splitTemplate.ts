export type TemplatePart<N extends string = string> =
  | { readonly type: 'text'; readonly value: string }
  | { readonly type: 'token'; readonly name: N };

/** Cuts a translated sentence at those of its placeholders that have a name on the list, such as "{partner}". */
export function splitTemplate<N extends string>(text: string, names: readonly N[]): readonly TemplatePart<N>[] {
  const parts: TemplatePart<N>[] = [];
  let cut = 0;
  const addText = (end: number) => {
    if (end > cut) parts.push({ type: 'text', value: text.slice(cut, end) });
  };
  for (const { 0: placeholder, 1: found, index } of text.matchAll(/\{(\w+)\}/g)) {
    const name = names.find((each) => each === found);
    if (name === undefined) continue;
    addText(index);
    parts.push({ type: 'token', name });
    cut = index + placeholder.length;
  }
  addText(text.length);
  return parts;
}

/** Words with the spaces around them, which must not be lost where the line breaks between two of them. */
export const splitIntoRuns = (text: string): readonly string[] =>
  (text.match(/\s*\S+\s*/g) ?? [text]).map((run) =>
    run.replace(/^\s+|\s+$/g, (spaces) => '\u00a0'.repeat(spaces.length)),
  );
