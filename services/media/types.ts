/**
 * What the media host has to give: one spoken piece of about a minute, in four
 * voices. All voices share one timeline (every sentence starts at the same time
 * in every language) and one moving picture, so a change of voice keeps its place
 * and one set of cue times serves all subtitles.
 *
 * A talk that lasts longer than the piece repeats it: the same segments again after
 * an EXT-X-DISCONTINUITY, the same sentences again with later times.
 */

/** The languages that are really spoken; any other dubbed language borrows one (`voiceFor`). */
export type Voice = 'en' | 'fr' | 'es' | 'de';

/** Written by make.mjs into files/clip.json. Paths are relative to files/. */
export interface Clip {
  readonly durationSec: number;
  /** Same cuts in every voice; the file of segment n is `hls/<voice>/<file>` (MPEG-TS, H.264 and AAC in one). */
  readonly segments: readonly { readonly file: string; readonly durationSec: number }[];
  readonly width: number;
  readonly height: number;
  /** Average of picture and sound together, for BANDWIDTH. */
  readonly bitsPerSecond: number;
  readonly codecs: string;
  /** One a sentence, in order of the texts. */
  readonly cues: readonly CueTime[];
  /** `mp4/1200k.mp4` and `mp4/180k.mp4`: the English piece as one file, which `longMp4` makes as long as a talk. */
  readonly renditions: Readonly<Record<'1200k' | '180k', string>>;
  /**
   * MP3 of a constant rate without any header, so the same bytes may follow each other
   * for as long as an episode lasts: byte n of the episode is byte n % bytes of the file.
   */
  readonly podcast: { readonly file: string; readonly bytes: number; readonly durationSec: number };
}

export interface CueTime {
  readonly startMs: number;
  readonly endMs: number;
}

export interface Cue extends CueTime {
  readonly text: string;
}
