import { readFile } from 'node:fs/promises';
import { route, text } from '../http/service';
import { film } from '../media/film';
import type { LiveCatalogue } from '../world/liveCatalogue';

// The player that YouTube lends to other pages, and the films behind it.

const talkOf = (catalogue: LiveCatalogue, id: string | undefined) =>
  catalogue.talks().find((talk) => talk.youtube_identifier === id);

export const youtube = [
  // One page for every film; it finds out by itself whether there is one.
  route('GET', '/embed/:id', async () =>
    text('text/html', await readFile(new URL('../pages/youtube.html', import.meta.url), 'utf8')),
  ),
  route('GET', '/film/:id.mp4', ({ params }, { catalogue }) => {
    const talk = talkOf(catalogue, params.id);
    return talk && film('1200k', talk.duration);
  }),
];
