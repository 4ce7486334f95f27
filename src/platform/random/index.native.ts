import type { Random } from './types';

// Loaded at the first use: an import would take the whole app down where the native module is missing.
const source = () => require('expo-crypto') as typeof import('expo-crypto');

export const random: Random = {
  fill(array) {
    source().getRandomValues(array);
    return array;
  },
  uuid: () => source().randomUUID(),
};
