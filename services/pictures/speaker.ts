/*
 * Builds a square portrait as SVG markup from layered paths, all in one 1000 by 1000 coordinate
 * space. Palette, features and coat come from one seeded sequence, so an id keeps its face as long
 * as the number and order of draws stay the same. Hair is split into a part painted before the
 * body and a part painted after the face.
 */
import { PALETTES } from './palettes';
import { looks } from './people';
import { seeded } from './seeded';

/**
 * Painted before the body, so neck and face cover its middle; the keys must match HAIR_IN_FRONT,
 * as one cut indexes both.
 */
const HAIR_BEHIND = {
  short: '',
  bald: '',
  bun: '<circle cx="500" cy="170" r="78"/>',
  bob: '<path d="M300 420a200 215 0 0 1 400 0v170q-40 40 -90 20H390q-50 20 -90 -20Z"/>',
  long: '<path d="M290 420a210 220 0 0 1 420 0v330H290Z"/>',
  curls:
    '<circle cx="350" cy="330" r="92"/><circle cx="420" cy="250" r="96"/><circle cx="520" cy="225" r="100"/><circle cx="615" cy="270" r="92"/><circle cx="660" cy="360" r="86"/><circle cx="330" cy="430" r="74"/><circle cx="676" cy="450" r="70"/>',
} as const;

const HAIR_IN_FRONT = {
  short: '<path d="M338 400q-10 -190 165 -192t160 192q-14 -78 -60 -104q-110 46 -206 4q-46 30 -59 100Z"/>',
  bald: '',
  bun: '<path d="M342 400q0 -172 158 -174t158 174q-30 -104 -158 -106t-158 106Z"/>',
  bob: '<path d="M336 440q-12 -214 164 -216t166 216q-16 -96 -90 -140q-80 76 -216 74q-20 26 -24 66Z"/>',
  long: '<path d="M336 440q-12 -214 164 -216t166 216q-24 -112 -166 -146q-130 36 -164 146Z"/>',
  curls: '<path d="M346 390q20 -130 154 -134t154 134q-60 -76 -154 -74t-154 74Z"/>',
} as const;

/** A portrait for a speaker, the same face every time. */
export function drawSpeaker(id: string): string {
  const chance = seeded(`speaker ${id}`);
  const { dusk, mid, warm, light, deep } = chance.pick(PALETTES);
  const { skin, shade, hair, cut, hasGlasses, hasBeard } = looks(chance);
  const coat = chance.pick([deep, dusk, '#e8e4df', '#33665c', '#7c2e41']);
  // Both extras are built for everyone and only placed when the flags say so; they use no chance,
  // so they never shift later draws.
  const glasses = `<g fill="none" stroke="${deep}" stroke-width="9"><circle cx="436" cy="436" r="46"/><circle cx="564" cy="436" r="46"/><path d="M482 430q18 -12 36 0M390 430l-40 -10M610 430l40 -10"/></g>`;
  const beard = `<path d="M345 470q12 188 155 196t155 -196q-14 70 -70 74q-85 -34 -170 0q-56 -4 -70 -74Z" fill="${hair}"/>`;
  // Two more draws happen inside this template, the wall colour and then the light's position, so
  // moving those pieces changes existing portraits.
  return `<defs><linearGradient id="wall" x1="0" y1="0" x2="1" y2="1"><stop offset="0" stop-color="${chance.pick([warm, light, mid])}"/><stop offset="1" stop-color="${mid}"/></linearGradient></defs>
<rect width="1000" height="1000" fill="url(#wall)"/><circle cx="${chance.whole(250, 750)}" cy="380" r="330" fill="${light}" opacity=".3"/>
<g fill="${hair}">${HAIR_BEHIND[cut]}</g><path d="M120 1000q10 -230 240 -262h280q230 32 240 262Z" fill="${coat}"/>
<path d="M420 600h160v150q-80 96 -160 0Z" fill="${shade}"/><path d="M344 420a156 172 0 0 1 312 0q4 236 -156 246t-156 -246Z" fill="${skin}"/>
${hasBeard ? beard : ''}<g fill="${deep}"><circle cx="436" cy="438" r="13"/><circle cx="564" cy="438" r="13"/></g>
<g fill="none" stroke-linecap="round"><path d="M404 388q30 -20 62 -4M534 384q32 -16 62 4" stroke="${hair}" stroke-width="11"/><path d="M500 448q-18 46 4 54" stroke="${shade}" stroke-width="11"/><path d="M446 560q54 44 108 0" stroke="#8d3d3d" stroke-width="11"/></g>
<g fill="${hair}">${HAIR_IN_FRONT[cut]}</g>${hasGlasses ? glasses : ''}`;
}
