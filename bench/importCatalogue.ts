import { loadCatalogue } from '../services/catalogue';
import { createLiveCatalogue } from '../services/world/liveCatalogue';
import { bothSides } from './frame/bothSides';
import type { Bench } from './frame/figures';

/** Taking in all 7,000 talks with their 200,000 links. */
export function importCatalogue(bench: Bench) {
  const changes = createLiveCatalogue(loadCatalogue({ talks: 7000 })).changes();
  return bothSides(bench, 'importCatalogue', new TextEncoder().encode(JSON.stringify(changes)));
}
