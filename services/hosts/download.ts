import { readFileSync } from 'node:fs';
import { joined, repeated } from '../http/body';
import { route } from '../http/service';
import { clip, MEDIA_FILES } from '../media/clip';
import { type LongMp4, longMp4 } from '../media/longMp4';

// Whole talks as files, to keep on the device. A player asks for a file in many parts, so the last ones are kept.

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

export const download = [
  route('GET', '/talks/:talk/:rendition.mp4', ({ params }, { catalogue }) => {
    const file = clip.renditions[params.rendition as keyof typeof clip.renditions];
    const talk = catalogue.talk(params.talk ?? '');
    if (!file || !talk?.url) return undefined;
    const { head, samples, rounds } = filmOf(file, talk.duration);
    const body = joined(head, repeated(samples, samples.length * rounds));
    return { headers: { 'content-type': 'video/mp4', etag: `"${params.rendition}-${body.size}"` }, body };
  }),
];
