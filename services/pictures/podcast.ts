/*
 * Draws a show's cover as SVG markup without the outer svg element. The id seeds palette and ring
 * position, so a new title changes only the lettering; the title is wrapped at spaces, sized to
 * its longest line and stacked up from the bottom edge.
 */
import { escapeMarkup } from '../http/escapeMarkup';
import { PALETTES } from './palettes';
import { seeded } from './seeded';
import { gradient } from './talk';

/** A cover: sound going out from one corner, the show's name across it. */
export function drawPodcast(id: string, title: string, { width, height }: { width: number; height: number }): string {
  const chance = seeded(`podcast ${id}`);
  const { deep, dusk, mid, warm, light } = chance.pick(PALETTES);
  const left = chance.pick([0.78, 0.9, 0.66]) * width;
  const rings = [680, 560, 440, 320, 200].map(
    (r, index) =>
      `<circle cx="${left}" cy="${height * 0.3}" r="${r}" fill="${[dusk, mid, dusk, warm, light][index]}"/>`,
  );
  const lines = wrap(title, 10);
  // Lines of up to ten characters get the full 150; a single longer word shrinks them all, twelve
  // characters giving 1500 / 12 = 125.
  const size = Math.min(150, 1500 / Math.max(...lines.map((line) => line.length), 8));
  const words = lines.map((line, index) => {
    const y = height - 80 - (lines.length - 1 - index) * size * 1.06;
    return `<text x="70" y="${Math.round(y)}">${escapeMarkup(line)}</text>`;
  });
  // Appending 00 makes the transparent end of the fade, so deep must be a six-digit hex colour.
  return `<defs>${gradient('ground', [dusk, deep])}${gradient('foot', [`${deep}00`, deep])}</defs><rect width="${width}" height="${height}" fill="url(#ground)"/>
${rings.join('')}<rect y="${height * 0.35}" width="${width}" height="${height * 0.65}" fill="url(#foot)"/>
<g fill="${light}" font-family="Inter,Helvetica,Arial,sans-serif" font-weight="800" letter-spacing="-3" font-size="${Math.round(size)}">${words.join('')}</g>`;
}

function wrap(title: string, width: number): readonly string[] {
  const lines: string[] = [];
  for (const word of title.split(' ')) {
    const last = lines.at(-1);
    if (last !== undefined && `${last} ${word}`.length <= width) lines[lines.length - 1] = `${last} ${word}`;
    else lines.push(word);
  }
  return lines;
}
