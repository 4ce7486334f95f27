import { open } from 'node:fs/promises';
import { fileURLToPath } from 'node:url';
import { loadFetched } from './fetched';
import { createTransfers } from './transfer';

export const transfers = createTransfers(
  loadFetched((file) => (from) => open(fileURLToPath(file), from > 0 ? 'a' : 'w')),
);
