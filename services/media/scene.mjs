// A bay at dawn: a low sun, ridges of mist that drift past each other, a morning star.
// Every movement returns to its beginning, so the picture repeats without a jump.

const TURN = 2 * Math.PI;
const RIDGES = [
  {
    base: 0.56,
    waves: [
      [0.035, 1, 1],
      [0.018, 3, -1],
    ],
    colour: [214, 143, 138],
  },
  {
    base: 0.64,
    waves: [
      [0.04, 1, -1],
      [0.014, 4, 1],
    ],
    colour: [163, 105, 128],
  },
  {
    base: 0.73,
    waves: [
      [0.038, 2, 1],
      [0.012, 5, -2],
    ],
    colour: [108, 77, 114],
  },
  {
    base: 0.82,
    waves: [
      [0.03, 1, -2],
      [0.015, 3, 2],
    ],
    colour: [66, 54, 93],
  },
  {
    base: 0.92,
    waves: [
      [0.028, 2, 2],
      [0.01, 5, -2],
    ],
    colour: [34, 33, 65],
  },
];
const HAZE = [246, 188, 158];

/** RGB bytes of one picture; `progress` runs from 0 to 1 over the whole film. */
export function drawFrame(width, height, progress, durationSec) {
  const pixels = Buffer.allocUnsafe(width * height * 3);
  const tops = RIDGES.map((ridge) => heights(ridge, width, height, progress));
  const sunX = width * (0.6 + 0.12 * Math.sin(TURN * progress));
  const sunY = height * (0.4 - 0.05 * Math.cos(TURN * progress));
  const warmth = 0.5 - 0.5 * Math.cos(TURN * progress);
  const zenith = [38 + 30 * warmth, 52 + 24 * warmth, 104 + 22 * warmth];
  const starX = Math.round(width * 0.22);
  const starY = Math.round(height * 0.19);
  const twinkle = 0.7 + 0.3 * Math.cos((TURN * progress * durationSec) / 6);
  const sunRadius = height * 0.075;

  for (let y = 0, at = 0; y < height; y++) {
    const fall = Math.min(1, (y / height) * 1.7);
    const sky = zenith.map((value, i) => value + (HAZE[i] - value) * fall ** 1.5);
    for (let x = 0; x < width; x++) {
      let red = sky[0];
      let green = sky[1];
      let blue = sky[2];
      if (y < height * 0.65) {
        const distance = Math.hypot(x - sunX, y - sunY);
        const glow = 0.55 * Math.exp(-distance / (height * 0.22));
        const disc = Math.min(1, Math.max(0, (sunRadius - distance) / 2 + 0.5));
        const light = glow + (1 - glow) * disc * 0.92;
        red += (255 - red) * light;
        green += (232 - green) * light;
        blue += (196 - blue) * light;
      }
      for (let n = 0; n < RIDGES.length; n++) {
        const depth = y - tops[n][x];
        if (depth < -0.5) continue;
        const cover = Math.min(1, depth + 0.5);
        const mist = Math.min(0.5, Math.max(0, depth) / (height * 0.3)) * (1 - 0.16 * n);
        const [r, g, b] = RIDGES[n].colour;
        red += (r + (HAZE[0] - r) * mist - red) * cover;
        green += (g + (HAZE[1] - g) * mist - green) * cover;
        blue += (b + (HAZE[2] - b) * mist - blue) * cover;
      }
      const near = Math.hypot(x - starX, y - starY);
      if (near < 90) {
        const shine = twinkle * Math.min(1, 1.1 * Math.exp(-near / 2.2) + 0.35 * Math.exp(-near / 16));
        red += (255 - red) * shine;
        green += (240 - green) * shine;
        blue += (200 - blue) * shine;
      }
      // A fixed grain of half a step hides the bands of a smooth sky.
      const grain = ((x * 7 + y * 13 + ((x * y) % 11)) % 8) / 8;
      pixels[at++] = Math.min(255, red + grain);
      pixels[at++] = Math.min(255, green + grain);
      pixels[at++] = Math.min(255, blue + grain);
    }
  }
  return pixels;
}

function heights(ridge, width, height, progress) {
  return Float32Array.from({ length: width }, (_, x) => {
    let top = ridge.base;
    for (const [size, count, turns] of ridge.waves)
      top += size * Math.sin(TURN * ((count * x) / width + turns * progress) + count);
    return top * height;
  });
}
