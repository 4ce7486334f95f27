import { readFileSync } from 'node:fs';
import texts from './texts.json';
import type { Clip, Cue, Voice } from './types';

export const MEDIA_FILES = new URL('./files/', import.meta.url);

export const clip: Clip = JSON.parse(readFileSync(new URL('clip.json', MEDIA_FILES), 'utf8'));

const VOICES: readonly Voice[] = ['en', 'fr', 'es', 'de'];

/** Subtitles exist in these languages, the spoken ones first. */
export const SUBTITLE_LANGUAGES: readonly string[] = Object.keys(texts);

const LINES: Readonly<Record<string, readonly string[]>> = texts;

/** Which voice is heard for a language: its own, or the one its speakers are likeliest to follow. */
export function voiceFor(language: string): Voice {
  const base = language.toLowerCase().split('-')[0];
  const own = VOICES.find((voice) => voice === base);
  if (own) return own;
  if (base === 'pt' || base === 'it') return 'es';
  if (base === 'ar') return 'fr';
  if (base === 'tr' || base === 'ru') return 'de';
  return 'en';
}

/** What is said (or written) in a language during the first `durationSec` seconds of a talk. */
export function cues(language: string, durationSec: number): readonly Cue[] {
  const lines = LINES[language.toLowerCase()] ?? LINES.en ?? [];
  const result: Cue[] = [];
  for (let round = 0; ; round++) {
    const offsetMs = Math.round(round * clip.durationSec * 1000);
    for (const [index, time] of clip.cues.entries()) {
      const startMs = offsetMs + time.startMs;
      if (startMs >= durationSec * 1000) return result;
      result.push({ startMs, endMs: offsetMs + time.endMs, text: lines[index] ?? '' });
    }
  }
}

export function webvtt(language: string, durationSec: number): string {
  const blocks = cues(language, durationSec).map(
    (cue) => `${timestamp(cue.startMs)} --> ${timestamp(cue.endMs)}\n${cue.text}\n`,
  );
  return `WEBVTT\n\n${blocks.join('\n')}`;
}

function timestamp(ms: number): string {
  return new Date(ms).toISOString().slice(11, 23);
}
