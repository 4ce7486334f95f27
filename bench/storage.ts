import { bothSides } from './frame/bothSides';
import type { Bench } from './frame/figures';

/** How long writes take. */
export const bulkInsert = (bench: Bench) => bothSides(bench, 'bulkInsert');
