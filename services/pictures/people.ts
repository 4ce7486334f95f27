import type { Chance } from './seeded';

/** How someone looks, drawn from chance. */
export interface Looks {
  readonly skin: string;
  readonly shade: string;
  readonly hair: string;
  readonly cut: 'short' | 'bob' | 'long' | 'bun' | 'curls' | 'bald';
  readonly hasGlasses: boolean;
  readonly hasBeard: boolean;
}

const SKINS: readonly [readonly [string, string], ...(readonly [string, string])[]] = [
  ['#f6d3bd', '#e6b79c'],
  ['#eab896', '#d69d78'],
  ['#c98d64', '#b07750'],
  ['#9c6644', '#855336'],
  ['#6f4630', '#5c3826'],
];

export function looks(chance: Chance): Looks {
  const [skin, shade] = chance.pick(SKINS);
  const cut = chance.pick(['short', 'short', 'bob', 'long', 'bun', 'curls', 'bald'] as const);
  return {
    skin,
    shade,
    hair: chance.pick(['#2b2220', '#43302a', '#6e4a35', '#a8754a', '#8d8a88', '#d9d4cd', '#1d1a1f']),
    cut,
    hasGlasses: chance.between(0, 1) < 0.3,
    hasBeard: (cut === 'short' || cut === 'bald') && chance.between(0, 1) < 0.45,
  };
}
