import { enterAsGuest } from '../e2e/account';
import type { Bench, Figures } from './frame/figures';
import { taskTimes } from './frame/taskTimes';

const LONGEST_TALK = '71006';
const PLAYED_MS = 15_000; // a few sentences, and a new paragraph

/** A long talk that plays with subtitles over it and its transcript below. */
export async function transcript(bench: Bench): Promise<Figures> {
  const browser = await bench.browser();
  const page = await browser.newPage();
  await page.goto(`${await bench.server()}/app`);
  await enterAsGuest(page);
  await page.evaluate((talk) => {
    window.__app.navigation.navigateToVideo(talk, { startPlaying: false, initialSubtitleLanguageId: 'fr' });
  }, LONGEST_TALK);
  await page.getByTestId('VideoScreenPlayButton_Play').click();
  await page.getByTestId('VideoScreen_ReadTranscriptButton').click();
  await page.getByTestId('TranscriptList_Paragraph').first().waitFor();
  // By then the rest of the page and its pictures are there as well.
  await page.waitForFunction(() => (document.querySelector('video')?.currentTime ?? 0) > 10);
  const session = await browser.newCDPSession(page);
  // The browser clears away once what the start has left behind, at a moment of its own: better before than meanwhile.
  await session.send('HeapProfiler.collectGarbage');
  const times = await taskTimes(session, () => page.waitForTimeout(PLAYED_MS));
  return {
    'longest task while a transcript follows': { ms: times[0] ?? Number.NaN },
    'tasks above 50 ms': { ms: times.filter((time) => time > 50).length, isCount: true },
  };
}
