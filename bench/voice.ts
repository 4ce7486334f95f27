/*
 * Plays one talk and changes its voice again and again, taking the median of the times. A change
 * goes through the picker, and its clock runs inside the page from the press that confirms the
 * choice to a video frame after the interruption. The changes build on each other, as the same
 * page and talk serve for them all.
 */
import type { Page } from '@playwright/test';
import { enterAsGuest } from '../e2e/account';
import { type Bench, type Figures, median } from './frame/figures';

const TALK = '70101';
/**
 * No code follows itself, so each round picks another voice than the round before.
 */
const VOICES = ['es', 'de', 'fr', 'en', 'es'];

/** Whatever moves or fades. */
const press = (page: Page, testId: string) => page.getByTestId(testId).dispatchEvent('click');

/** From the press of "Done" until the picture moves again, with the other voice. */
async function change(page: Page, code: string): Promise<number> {
  await press(page, 'Player_ControlsShow');
  await press(page, 'VocariPillLanguage');
  // Unlike `press`, this waits until the row is visible and stands still.
  await page.getByTestId(`vocari-lang-row-${code}`).click();
  return page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        const pressedAt = performance.now();
        let hasRested = false;
        const look = () => {
          const video = document.querySelector<HTMLVideoElement>('[data-testid=Player_HlsVideo]');
          const isResting = !video || video.paused || video.muted;
          // Just after the press the old voice may still play. A picture counts once the video has
          // been missing, paused or muted in between.
          hasRested ||= isResting;
          // The frame's `now` is on the clock of `performance.now()`: pressed at 1,000 and drawn
          // at 1,850 gives 850 ms.
          if (!video || isResting || !hasRested) requestAnimationFrame(look);
          else video.requestVideoFrameCallback((now) => resolve(now - pressedAt));
        };
        document.querySelector<HTMLElement>('[data-testid=Vocari_PickerDone]')?.click();
        look();
      }),
  );
}

export async function voice(bench: Bench): Promise<Figures> {
  const browser = await bench.browser();
  const page = await browser.newPage();
  // The runner's compiler wraps named functions in a helper that the page doesn't have.
  await page.addInitScript('globalThis.__name = (named) => named');
  await page.goto(`${await bench.server()}/app`);
  await enterAsGuest(page);
  await page.evaluate((talk) => {
    window.__app.navigation.navigateToVideo(talk, { startPlaying: false });
  }, TALK);
  await page.getByTestId('VideoScreenPlayButton_Play').click();
  await page.getByTestId('VocariPillLanguage').waitFor();
  await press(page, 'Player_ControlsShow');
  await press(page, 'VocariFeatureTooltipDismiss');
  await press(page, 'Player_ControlsHide');
  const times: number[] = [];
  for (const code of VOICES) {
    // Gives the voice just chosen a second to play before the next change interrupts it.
    await page.waitForTimeout(1_000);
    times.push(await change(page, code));
  }
  return { 'from "Done" to the picture in another voice': { ms: median(times) } };
}
