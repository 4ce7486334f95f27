import { loadShippedTables } from '../services/catalogue';
import { databaseOf } from '../services/catalogue/shippedDatabase';
import { bothSides } from './frame/bothSides';
import type { Bench } from './frame/figures';

/** How long the questions take that the app asks its database, on a catalogue of 7,000 talks. */
export const queries = async (bench: Bench) =>
  bothSides(bench, 'queries', Uint8Array.from(await databaseOf(loadShippedTables({ talks: 7000 }))));
