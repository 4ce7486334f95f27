/*
 * Draws the cover of every show in the loaded catalogue from its listed 16x9 address and expects
 * none to carry the fallback name.
 */
import { expect, it } from 'vitest';
import { PODCASTS_THUMBAILS_16x9 } from '@/core/podcastShows';
import { loadCatalogue } from '../catalogue';
import { createWorld } from '../world/world';
import { pictureAt } from './pictureAt';

it('each show has its own cover, also at the address that names it by its title', () => {
  const sample = loadCatalogue();
  const { catalogue } = createWorld(sample);
  const nameless = sample.tables.podcasts.filter(({ id }) => {
    const { pathname } = new URL(PODCASTS_THUMBAILS_16x9[id] ?? '');
    // VYK is what pictureAt writes when the catalogue knows no such show.
    return JSON.stringify(pictureAt(pathname, new URLSearchParams(), catalogue)).includes('>VYK</text>');
  });
  expect(nameless).toEqual([]);
});
