/*
 * Returns one SVG group with a standing figure, drawn around its own origin at the feet and then
 * moved, enlarged and perhaps mirrored. It continues the caller's sequence of chance instead of
 * seeding its own, so the figure depends on the draws made before it.
 */
import type { Palette } from './palettes';
import { looks } from './people';
import type { Chance } from './seeded';

/** Someone standing at x with their feet on the stage, one hand explaining. */
export function speakerOnStage(chance: Chance, { deep, warm }: Palette, x: number): string {
  const { skin, hair, cut } = looks(chance);
  const coat = chance.pick([warm, '#e8e4df', '#3f4a5f', '#8a3b46', '#33665c']);
  // One shape for each cut, in coordinates around the head at y -330; bald adds nothing.
  const hairShape = {
    short: '<path d="M-31 -336a31 33 0 0 1 62 0q-8 -16 -31 -17t-31 17Z"/>',
    bald: '',
    bob: '<path d="M-36 -306v-30a36 37 0 0 1 72 0v30q-10 4 -14 -4v-26q-22 -2 -44 -8v34q-6 8 -14 4Z"/>',
    long: '<path d="M-38 -268v-66a38 39 0 0 1 76 0v66q-12 6 -18 -2v-60q-20 -2 -40 -10v70q-8 6 -18 2Z"/>',
    bun: '<circle cy="-378" r="17"/><path d="M-32 -332a32 34 0 0 1 64 0q-12 -16 -32 -16t-32 16Z"/>',
    curls:
      '<path d="M-38 -318a16 16 0 0 1 -2 -28a20 20 0 0 1 18 -26a24 22 0 0 1 44 0a20 20 0 0 1 18 26a16 16 0 0 1 -2 28q-6 -24 -38 -24t-38 24Z"/>',
  }[cut];
  // A side of -1 flips the figure, so the raised hand at 174 * 1.3, about 226, moves from right of
  // x to left.
  const side = chance.pick([-1, 1]);
  return `<g transform="translate(${x} 745) scale(${side * 1.3} 1.3)">
<path d="M-44 0L-30 -165H30L44 0H12L0 -120L-12 0Z" fill="${deep}"/><path d="M-50 0h42v-10q-14 -10 -42 2ZM50 0H8v-10q14 -10 42 2Z" fill="#191716"/>
<path d="M-52 -150L-56 -262q2 -32 34 -36h44q32 4 34 36l-4 112Z" fill="${coat}"/>
<path d="M46 -284q20 4 34 44l30 34l52 -44l14 18l-58 62q-10 8 -20 0l-56 -52Z" fill="${coat}"/><circle cx="174" cy="-246" r="14" fill="${skin}"/>
<path d="M-46 -284q-20 6 -28 50l-8 76h24l16 -60Z" fill="${coat}"/><circle cx="-70" cy="-150" r="13" fill="${skin}"/>
<path d="M-12 -312h24v22q-12 12 -24 0Z" fill="${skin}"/><ellipse cy="-330" rx="29" ry="34" fill="${skin}"/><g fill="${hair}">${hairShape}</g></g>`;
}
