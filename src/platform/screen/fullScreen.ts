import { pressBack } from '../backButton/pressBack';
import { page } from '../page';

type Turnable = ScreenOrientation & { lock?(orientation: 'landscape'): Promise<void> };

let isWanted = false;

/** Without the browser's bars, and turned where the browser can do that. An iPhone's can do neither. */
async function enter({ document, screen }: Window): Promise<void> {
  await document.documentElement.requestFullscreen?.({ navigationUI: 'hide' });
  if (!isWanted) return leave(document);
  await (screen.orientation as Turnable).lock?.('landscape');
}

async function leave(document: Document): Promise<void> {
  if (document.fullscreenElement) await document.exitFullscreen();
}

/** Gives the app the whole of a touch screen, or only the browser's page again. */
export async function setFullScreen(isFull: boolean): Promise<void> {
  if (!page?.matchMedia('(pointer: coarse)').matches) return;
  isWanted = isFull;
  await (isFull ? enter(page) : leave(page.document)).catch(() => {}); // it stays as it is
}

// The system has a way out of its own, and what filled the screen must follow.
page?.document.addEventListener('fullscreenchange', () => {
  if (page?.document.fullscreenElement || !isWanted) return;
  isWanted = false;
  pressBack();
});
