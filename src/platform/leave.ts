// Another tab takes the app over. This page's loader waits for what is pushed here, and then leaves.
import { coverApp } from './appState/pageState';
import { closeTables } from './indexedDb';
import { page } from './page';

page?.addEventListener('leave', (event) => {
  // A player stores its place when it is paused.
  for (const media of document.querySelectorAll<HTMLMediaElement>('video, audio')) media.pause();
  coverApp();
  (event as CustomEvent<Promise<void>[]>).detail.push(closeTables());
});
