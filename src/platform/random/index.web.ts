import type { Random } from './types';

// Taken at load, before anything could have put a substitute in its place.
const source = globalThis.crypto;

export const random: Random = {
  fill: (array) => source.getRandomValues(array),
  uuid: () => source.randomUUID(),
};
