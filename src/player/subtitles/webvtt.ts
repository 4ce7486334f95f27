export interface SubtitleCue {
  readonly startMs: number;
  /** Later than the start; the cue is gone at this moment. */
  readonly endMs: number;
  /** Without markup; may hold line breaks. */
  readonly text: string;
}

const ASIDE = /^(?:WEBVTT|NOTE|STYLE|REGION)/;
const TIME = String.raw`(?:(\d{2}):)?(\d{2}):(\d{2})\.(\d{3})`;
const TIMING = new RegExp(String.raw`^${TIME}[ \t]+-->[ \t]+${TIME}`);
const NAMED = { amp: '&', lt: '<', gt: '>', nbsp: ' ' } as const;
const REFERENCE = /&(?:(amp|lt|gt|nbsp)|#(\d+));/g;
const LAST_CODE_POINT = 0x10ffff;

function toMs([hours = '0', minutes, seconds, milliseconds]: readonly (string | undefined)[]): number {
  return ((Number(hours) * 60 + Number(minutes)) * 60 + Number(seconds)) * 1000 + Number(milliseconds);
}

/** Each reference once: what it stands for may look like another. */
function decodeReferences(text: string): string {
  return text.replace(REFERENCE, (whole, name: keyof typeof NAMED | undefined, number: string) => {
    if (name) return NAMED[name];
    return Number(number) <= LAST_CODE_POINT ? String.fromCodePoint(Number(number)) : whole;
  });
}

export interface TimedText {
  readonly startMs: number;
  readonly endMs: number;
  /** As the file has it, markup included. */
  readonly text: string;
  /** A header, a note or a style: what looks like a cue in it is none. */
  readonly isAside: boolean;
}

/** Many editors leave blanks on a line that looks empty. */
const EMPTY_LINES = /\n(?:[ \t]*\n)+/;
const LOOKS_LIKE_TIMES = /^[ \t]*\d+:[\d:.,]+[ \t]*-->/;
const CUE_NUMBER = /^\s*\d+\s*$/;

/** What stands below each pair of times, in the order of the file. Whatever can't be read is left out. */
export function readTimedTexts(file: string | null | undefined): readonly TimedText[] {
  const blocks = (file ?? '').replace(/\r\n?/g, '\n').split(EMPTY_LINES);
  return blocks.flatMap((block) => readBlock(block.trim()));
}

/** One cue, or several where the file has no empty line between them. */
function readBlock(block: string): readonly TimedText[] {
  const isAside = ASIDE.test(block);
  const lines = block.split('\n');
  const starts = lines.flatMap((line, index) => (LOOKS_LIKE_TIMES.test(line) ? index : []));
  return starts.flatMap((start, position) => {
    const timing = TIMING.exec(lines[start] ?? '');
    // Both times name their hours, or neither does.
    if (!timing || (timing[1] === undefined) !== (timing[5] === undefined)) return [];
    const text = lines.slice(start + 1, starts[position + 1]);
    if (position + 1 < starts.length && CUE_NUMBER.test(text.at(-1) ?? '')) text.pop();
    return { startMs: toMs(timing.slice(1, 5)), endMs: toMs(timing.slice(5, 9)), text: text.join('\n'), isAside };
  });
}

/** Looks no further than the last ">": for each "<" behind it, the rest of the text would be searched in vain. */
function removeMarkup(text: string): string {
  const end = text.lastIndexOf('>') + 1;
  return text.slice(0, end).replace(/<[^>]+>/g, '') + text.slice(end);
}

/** The cues of a file, earliest first. */
export function parseWebVTT(file: string | null | undefined): readonly SubtitleCue[] {
  return readTimedTexts(file)
    .filter(({ startMs, endMs, isAside }) => endMs > startMs && !isAside)
    .map(({ startMs, endMs, text }) => ({ startMs, endMs, text: decodeReferences(removeMarkup(text)).trim() }))
    .filter(({ text }) => text)
    .sort((a, b) => a.startMs - b.startMs);
}

/** The cue that shows at a time: the one that began last, unless it has ended. */
export function findActiveCue(cues: readonly SubtitleCue[], timeMs: number): SubtitleCue | undefined {
  let [from, to] = [0, cues.length];
  while (from < to) {
    const middle = (from + to) >> 1;
    if ((cues[middle]?.startMs ?? 0) <= timeMs) from = middle + 1;
    else to = middle;
  }
  const last = cues[from - 1];
  return last && timeMs < last.endMs ? last : undefined;
}
