import { readFileSync } from 'node:fs';
import { joined, repeated } from '../http/body';
import type { Answer } from '../http/service';
import { clip, MEDIA_FILES } from './clip';
import { type LongMp4, longMp4 } from './longMp4';

// Whole talks as files. A player asks for a file in many parts, so the last ones are kept.

const KEPT_FILES = 4;
const made = new Map<string, LongMp4>();

function filmOf(file: string, durationSec: number): LongMp4 {
  const key = `${file} ${durationSec}`;
  const film = made.get(key) ?? longMp4(readFileSync(new URL(file, MEDIA_FILES)), durationSec);
  made.delete(key);
  made.set(key, film);
  for (const oldest of made.keys()) if (made.size > KEPT_FILES) made.delete(oldest);
  return film;
}

/** A film of this length; nothing for a rendition that doesn't exist. */
export function film(rendition: string | undefined, durationSec: number): Answer | undefined {
  const file = clip.renditions[rendition as keyof typeof clip.renditions];
  if (!file) return undefined;
  const { head, samples, rounds } = filmOf(file, durationSec);
  const body = joined(head, repeated(samples, samples.length * rounds));
  return { headers: { 'content-type': 'video/mp4', etag: `"${rendition}-${body.size}"` }, body };
}
