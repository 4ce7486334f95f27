/*
 * Paints a 1600 by 900 scene for a talk as SVG markup, without the outer svg element. The id seeds
 * a single sequence of chance which first picks the palette, then the scene, and is then handed on
 * to the scene function and its helpers. Each draw therefore depends on those before it: adding,
 * removing or reordering one changes the pictures of existing talks. Gradients are referred to by
 * id, so a scene must define the ones its shapes fill with.
 */
import { PALETTES, type Palette } from './palettes';
import { type Chance, seeded } from './seeded';
import { speakerOnStage } from './stage';

const W = 1600;
const H = 900;

/** A quiet scene for a talk, always the same one for the same talk: mostly a view, now and then the stage itself. */
export function drawTalk(id: string): string {
  const chance = seeded(`talk ${id}`);
  const palette = chance.pick(PALETTES);
  // Repeats are weights: of nine entries hills has two and stage three, so about a third of talks
  // get the stage.
  const scene = chance.pick([hills, hills, sea, city, orbits, paper, stage, stage, stage]);
  return scene(chance, palette);
}

const round = (value: number) => Math.round(value * 10) / 10;

export function gradient(id: string, colours: readonly string[], upright = true): string {
  const stops = colours.map((colour, index) => {
    // Stops are spread evenly, three colours giving 0, 50 and 100; a single colour would divide by
    // zero.
    const at = Math.round((index / (colours.length - 1)) * 100);
    return `<stop offset="${at}%" stop-color="${colour}"/>`;
  });
  return `<linearGradient id="${id}" x1="0" y1="0" x2="${upright ? 0 : 1}" y2="1">${stops.join('')}</linearGradient>`;
}

/**
 * Fades to nothing at the rim, so a large circle filled with it has no visible edge.
 */
const glow = (id: string, colour: string) =>
  `<radialGradient id="${id}"><stop offset="0" stop-color="${colour}" stop-opacity=".75"/><stop offset="1" stop-color="${colour}" stop-opacity="0"/></radialGradient>`;

const sky = (colours: readonly string[], extra = '') =>
  `<defs>${gradient('sky', colours)}${extra}</defs><rect width="${W}" height="${H}" fill="url(#sky)"/>`;

/** A soft line of hills from edge to edge, closed at the bottom. */
function ridge(chance: Chance, top: number, swing: number, fill: string): string {
  const steps = chance.whole(4, 6);
  // Spans need one more point than their number, so that the line reaches both edges: five spans
  // put points at 0, 320 and so on up to 1600.
  const points = Array.from({ length: steps + 1 }, (_, step) => ({
    x: (W / steps) * step,
    y: top + chance.between(-swing, swing),
  }));
  const curve = points.slice(1).map((point, index) => {
    // The list was cut by its first point, so the same index here is the point before.
    const before = points[index] ?? point;
    // Both control points share the middle x and keep their own end's height, which makes the
    // curve level at each point and the joins smooth.
    const middle = round((before.x + point.x) / 2);
    return `C${middle} ${round(before.y)} ${middle} ${round(point.y)} ${round(point.x)} ${round(point.y)}`;
  });
  return `<path fill="${fill}" d="M0 ${round(points[0]?.y ?? top)}${curve.join('')}V${H}H0Z"/>`;
}

/**
 * Fills its halo with the gradient named glow, which the calling scene must have put in its sky.
 */
function sun(chance: Chance, palette: Palette, y: number): string {
  const x = round(chance.between(350, 1250));
  const r = round(chance.between(60, 130));
  return `<circle cx="${x}" cy="${round(y)}" r="${r * 4}" fill="url(#glow)"/><circle cx="${x}" cy="${round(y)}" r="${r}" fill="${palette.light}"/>`;
}

function hills(chance: Chance, palette: Palette): string {
  const { deep, dusk, mid, warm, light } = palette;
  // From far to near each ridge sits 95 lower and swings 6 less, from 430 and 75 to 810 and 51;
  // the later ones cover the earlier.
  const layers = [mid, mid, dusk, dusk, deep].map((fill, index) => {
    const opacity = [0.45, 0.9, 0.75, 1, 1][index];
    return `<g opacity="${opacity}">${ridge(chance, 430 + index * 95, 75 - index * 6, fill)}</g>`;
  });
  return (
    sky([dusk, mid, warm, light], glow('glow', light)) +
    sun(chance, palette, chance.between(240, 400)) +
    layers.join('')
  );
}

function sea(chance: Chance, palette: Palette): string {
  const { deep, dusk, mid, warm, light } = palette;
  const horizon = 520;
  const x = round(chance.between(400, 1200));
  const r = round(chance.between(90, 150));
  const glitter = Array.from({ length: 13 }, (_, index) => {
    // Widths grow by 22 a step, so the glitter spreads towards the viewer: 50 to 120 at the
    // horizon, 314 to 384 in the last strip.
    const width = round(chance.between(50, 120) + index * 22);
    const y = horizon + 16 + index * 27;
    const left = round(x - width / 2 + chance.between(-30, 30));
    return `<rect x="${left}" y="${y}" width="${width}" height="${5 + index * 0.6}" rx="4" fill="${light}" opacity="${round(0.8 - index * 0.045)}"/>`;
  });
  const boatX = round(x + chance.pick([-1, 1]) * chance.between(230, 380));
  const boat = `<g transform="translate(${boatX} ${horizon + 44}) scale(1.5)" fill="${deep}"><path d="M-46 0H46L32 20H-32Z"/><path d="M-2 -6V-92L-40 -6Z"/><path d="M4 -6V-76L34 -6Z" opacity=".75"/></g>`;
  return `${sky([dusk, mid, warm], `${glow('glow', light)}${gradient('sea', [mid, dusk, deep])}`)}
<circle cx="${x}" cy="${horizon - 20}" r="${r * 3.6}" fill="url(#glow)"/><circle cx="${x}" cy="${horizon - 20}" r="${r}" fill="${light}"/>
<rect y="${horizon}" width="${W}" height="${H - horizon}" fill="url(#sea)"/>${glitter.join('')}${boat}`;
}

function city(chance: Chance, palette: Palette): string {
  const { deep, dusk, mid, warm, light } = palette;
  // Fills the width with houses from left to right, their roofs between 0.35 and 1 times height
  // above base; for 640 and 330 that is 310 to 525.
  const row = (base: number, height: number, fill: string, hasWindows: boolean) => {
    const houses: string[] = [];
    for (let x = -20; x < W; ) {
      const width = chance.whole(70, 150);
      const top = Math.round(base - chance.between(0.35, 1) * height);
      houses.push(`<rect x="${x}" y="${top}" width="${width}" height="${H - top}" fill="${fill}"/>`);
      for (let y = top + 26; hasWindows && y < H - 40; y += 44) {
        // A house of width 70 gets one column of windows and one of 150 gets four; each slot takes
        // a draw whether or not it is lit.
        for (let at = x + 18; at < x + width - 24; at += 32) {
          if (chance.between(0, 1) < 0.3) {
            houses.push(`<rect x="${at}" y="${y}" width="13" height="19" rx="2" fill="${warm}" opacity=".85"/>`);
          }
        }
      }
      x += width + chance.whole(0, 14);
    }
    return houses.join('');
  };
  const stars = Array.from({ length: 46 }, () => {
    const [x, y, r] = [chance.whole(0, W), chance.whole(0, 420), round(chance.between(1.2, 3.4))];
    return `<circle cx="${x}" cy="${y}" r="${r}"/>`;
  });
  // The rows are painted far to near, and their draws follow the sun's, as the template is
  // evaluated from left to right.
  return `${sky([deep, dusk, mid, warm], glow('glow', light))}<g fill="${light}" opacity=".7">${stars.join('')}</g>
${sun(chance, palette, 220)}<g opacity=".5">${row(640, 330, mid, false)}</g>${row(760, 380, dusk, false)}${row(900, 420, deep, true)}`;
}

function orbits(chance: Chance, palette: Palette): string {
  const { deep, dusk, mid, warm, light } = palette;
  const x = round(chance.between(550, 1050));
  const y = round(chance.between(380, 520));
  const rings = Array.from({ length: 6 }, (_, index) => {
    const r = 170 + index * 105;
    const angle = chance.between(0, Math.PI * 2);
    const moon = `<circle cx="${round(x + Math.cos(angle) * r)}" cy="${round(y + Math.sin(angle) * r)}" r="${round(chance.between(11, 36))}" fill="${chance.pick([warm, light, mid])}"/>`;
    return `<circle cx="${x}" cy="${y}" r="${r}" fill="none" stroke="${light}" stroke-opacity="${round(0.4 - index * 0.05)}" stroke-width="2.5"/>${moon}`;
  });
  return `${sky([deep, dusk, mid], `${glow('glow', warm)}${gradient('star', [light, warm], false)}`)}
<circle cx="${x}" cy="${y}" r="430" fill="url(#glow)"/>${rings.join('')}<circle cx="${x}" cy="${y}" r="${round(chance.between(78, 115))}" fill="url(#star)"/>`;
}

/** Cut paper: a few large calm shapes over each other. */
function paper(chance: Chance, palette: Palette): string {
  const { deep, dusk, mid, warm, light } = palette;
  const colours = [dusk, mid, warm, deep] as const;
  const shapes = Array.from({ length: 7 }, (_, index) => {
    // Seven shapes over four colours: the cycle starts again at the fifth, so deep appears once.
    const fill = colours[index % colours.length];
    const x = round(chance.between(100, 1500));
    const y = round(chance.between(100, 800));
    const r = round(chance.between(130, 330));
    const turn = chance.pick([0, 90, 180, 270]);
    const half = `<path d="M${-r} 0A${r} ${r} 0 0 1 ${r} 0Z"/>`;
    // The half circle is listed twice and so comes up about half the time.
    const shape = chance.pick([
      `<circle r="${r}"/>`,
      half,
      half,
      `<rect x="${-r}" y="${-r / 5}" width="${r * 2}" height="${r / 2.5}" rx="${r / 5}"/>`,
    ]);
    return `<g transform="translate(${x} ${y}) rotate(${turn})" fill="${fill}" opacity=".92">${shape}</g>`;
  });
  return sky([light, warm]) + shapes.join('');
}

function stage(chance: Chance, palette: Palette): string {
  const { deep, dusk, mid, warm, light } = palette;
  const x = round(chance.pick([560, 800, 1040]) + chance.between(-60, 60));
  const lamp = round(x + chance.between(-320, 320));
  // The screen goes on the side away from the speaker: it starts at 860 for an x below 800 and
  // ends at 740 otherwise.
  const screenX = x < 800 ? 860 : 260;
  // All four drawings are built but only one draw is taken; each has to fit the 480 by 290 screen.
  const art = chance.pick([
    `<circle cx="240" cy="150" r="92" fill="${warm}"/><circle cx="290" cy="150" r="92" fill="${light}" opacity=".55"/>`,
    `<path d="M40 250L170 90L260 190L330 120L440 250Z" fill="${warm}"/><circle cx="370" cy="80" r="30" fill="${light}"/>`,
    [60, 130, 200, 160, 220]
      .map(
        (h, i) =>
          `<rect x="${76 + i * 70}" y="${250 - h}" width="44" height="${h}" rx="6" fill="${i === 4 ? light : warm}"/>`,
      )
      .join(''),
    `<path d="M40 150q50 -110 100 0t100 0t100 0t100 0" fill="none" stroke="${light}" stroke-width="13" stroke-linecap="round"/>`,
  ]);
  const audience = Array.from({ length: 15 }, (_, index) => {
    const [hx, hy, r] = [index * 112 + chance.between(-18, 18), 880 + chance.between(-16, 16), chance.between(40, 52)];
    return `<circle cx="${round(hx)}" cy="${round(hy - 46)}" r="${round(r)}"/><ellipse cx="${round(hx)}" cy="${round(hy + 46)}" rx="78" ry="62"/>`;
  });
  // The beam ends at y 742 with the same half-width of 215 as the pool of light, and the speaker's
  // feet stand just below at 745. The figure takes its draws last, after the audience.
  return `<defs>${gradient('back', [deep, dusk])}${gradient('floor', [mid, dusk])}${glow('glow', warm)}
<linearGradient id="beam" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="${light}" stop-opacity=".6"/><stop offset="1" stop-color="${light}" stop-opacity=".08"/></linearGradient></defs>
<rect width="${W}" height="${H}" fill="url(#back)"/><ellipse cx="${x}" cy="470" rx="680" ry="470" fill="url(#glow)" opacity=".55"/>
<g transform="translate(${screenX} 170)"><rect width="480" height="290" rx="12" fill="${dusk}"/><rect width="480" height="290" rx="12" fill="${mid}" opacity=".4"/>${art}</g>
<rect y="690" width="${W}" height="210" fill="url(#floor)"/>
<path d="M${lamp - 22} -10H${lamp + 22}L${x + 215} 742H${x - 215}Z" fill="url(#beam)"/><ellipse cx="${x}" cy="742" rx="215" ry="34" fill="${light}" opacity=".5"/>
${speakerOnStage(chance, palette, x)}<g fill="${deep}">${audience.join('')}</g>`;
}
