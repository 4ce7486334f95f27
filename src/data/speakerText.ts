interface TalkSpeakers {
  readonly speakerList?: readonly { readonly name: string }[] | null;
  readonly speakerName?: string | null;
}

/** A talk's speakers as one line: "A, B and C". */
export function parseSpeakerList(talk: TalkSpeakers | null | undefined): string {
  const names = talk?.speakerList?.map(({ name }) => name) ?? [];
  if (names.length === 0) return talk?.speakerName || '';
  if (names.length === 1) return names[0] ?? '';
  return `${names.slice(0, -1).join(', ')} and ${names.at(-1)}`;
}

/** A title as analytics spells it: lower case, hyphens between the words, letters of other scripts left out. */
export function slugify(value: unknown): string {
  return String(value ?? '')
    .toLowerCase()
    .trim()
    .replace(/\s+/g, '-')
    .replace(/&/g, '-and-')
    .replace(/[^a-z0-9_-]/g, '')
    .replace(/-{2,}/g, '-')
    .replace(/^-|-$/g, '');
}
