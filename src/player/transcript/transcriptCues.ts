import { readTimedTexts } from '../subtitles/webvtt';

export interface TranscriptLanguageOption {
  readonly languageCode: string;
  readonly languageName: string;
  /** In the language itself. */
  readonly endonym: string;
}

/** Times in seconds. */
export interface TranscriptTimingCue {
  readonly startTime: number;
  readonly endTime: number;
  readonly text: string;
}

/** In seconds; absent where the file with the times says something else than the transcript. */
interface Span {
  readonly startTime?: number;
  readonly endTime?: number;
}

export interface TranscriptCue extends Span {
  readonly text: string;
}

/** From its first to its last cue that has times. */
export interface TranscriptParagraph extends Span {
  readonly cues: readonly TranscriptCue[];
}

export const DEFAULT_TRANSCRIPT_LANGUAGE = 'en';

/** In the order of the file, with the markup: only so do the texts match those of the transcript. */
export function parseWebVTT(file: string): readonly TranscriptTimingCue[] {
  return readTimedTexts(file).map(({ startMs, endMs, text }) => ({
    startTime: startMs / 1000,
    endTime: endMs / 1000,
    text: text.trim(),
  }));
}

/** The first cue with this text that is not used yet. */
export function findCueWithTiming(
  text: string,
  timings: readonly TranscriptTimingCue[],
  used?: Set<number>,
): TranscriptTimingCue | undefined {
  const wanted = text.trim();
  if (!text) return undefined;
  const position = timings.findIndex((timing, index) => timing.text.trim() === wanted && !used?.has(index));
  if (position >= 0) used?.add(position);
  return timings[position];
}

/** The paragraphs with the times at which they and each of their cues are said. */
export function mapCuesWithDetailedTiming(
  paragraphs: readonly TranscriptParagraph[],
  timings: readonly TranscriptTimingCue[],
): readonly TranscriptParagraph[] {
  const used = new Set<number>();
  return paragraphs.map((paragraph) => {
    const found = paragraph.cues.map(({ text }) => findCueWithTiming(text, timings, used));
    const timed = found.filter((timing) => timing !== undefined);
    return {
      startTime: timed[0]?.startTime,
      endTime: timed.at(-1)?.endTime,
      cues: paragraph.cues.map((cue, index) => ({
        ...cue,
        startTime: found[index]?.startTime,
        endTime: found[index]?.endTime,
      })),
    };
  });
}

const byName = (a: TranscriptLanguageOption, b: TranscriptLanguageOption) =>
  a.languageName.localeCompare(b.languageName);

export const sortLanguages = (languages: readonly TranscriptLanguageOption[]): readonly TranscriptLanguageOption[] =>
  [...languages].sort(byName);

export function resolveInitialTranscriptLanguage(
  languages: readonly TranscriptLanguageOption[],
  appLocale: string,
): string {
  const has = (code: string) => languages.some(({ languageCode }) => languageCode === code);
  if (languages.length === 0 || has(DEFAULT_TRANSCRIPT_LANGUAGE)) return DEFAULT_TRANSCRIPT_LANGUAGE;
  return has(appLocale) ? appLocale : (sortLanguages(languages)[0]?.languageCode ?? DEFAULT_TRANSCRIPT_LANGUAGE);
}

/** Both ends count. */
export const isSaidAt = ({ startTime, endTime }: Span, timeSec: number): boolean =>
  startTime !== undefined && endTime !== undefined && startTime <= timeSec && timeSec <= endTime;

/** The paragraph that began last, also in a pause after it; -1 before the first one. */
export const findSpokenParagraph = (paragraphs: readonly TranscriptParagraph[], timeSec: number): number =>
  paragraphs.findLastIndex(({ startTime }) => startTime !== undefined && startTime <= timeSec);

/** Minutes are not split into hours. */
export function formatTimecode(timeSec: number): string {
  return `${Math.floor(timeSec / 60)}:${String(Math.floor(timeSec % 60)).padStart(2, '0')}`;
}
