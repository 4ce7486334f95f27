export interface SubtitleCue {
  readonly startMs: number;
  /** Later than the start; the cue is gone at this moment. */
  readonly endMs: number;
  /** Without markup; may hold line breaks. */
  readonly text: string;
}

const NOT_A_CUE = /^(?:WEBVTT|NOTE|STYLE|REGION)/;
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

function readCue(block: string): SubtitleCue | undefined {
  if (NOT_A_CUE.test(block)) return undefined;
  const lines = block.split('\n');
  const timingAt = lines.findIndex((line) => line.includes('-->'));
  const timing = TIMING.exec(lines[timingAt] ?? '');
  // Both times name their hours, or neither does.
  if (!timing || (timing[1] === undefined) !== (timing[5] === undefined)) return undefined;
  const [startMs, endMs] = [toMs(timing.slice(1, 5)), toMs(timing.slice(5, 9))];
  const marked = lines.slice(timingAt + 1).join('\n');
  const text = decodeReferences(marked.replace(/<[^>]+>/g, '')).trim();
  return text && endMs > startMs ? { startMs, endMs, text } : undefined;
}

/** The cues of a file, earliest first. Whatever can't be read is left out. */
export function parseWebVTT(file: string | null | undefined): readonly SubtitleCue[] {
  const blocks = (file ?? '').replace(/\r\n?/g, '\n').split(/\n{2,}/);
  return blocks.flatMap((block) => readCue(block.trim()) ?? []).sort((a, b) => a.startMs - b.startMs);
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
