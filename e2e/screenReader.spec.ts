import AxeBuilder from '@axe-core/playwright';
import type { Page } from '@playwright/test';
import { enterAsGuest } from './account';
import { expect, test } from './fixtures';
import { playFirstEpisode, playTalk, pressControl } from './playing';

test.use({ locale: 'fr-FR' });

/** The place of each of these controls among all that a screen reader comes by; -1 for one that it doesn't find. */
async function orderOf(app: Page, ...names: readonly string[]): Promise<readonly number[]> {
  const tree = await app.locator('body').ariaSnapshot();
  const controls = [...tree.matchAll(/- (?:button|link|tab) "([^"]+)"/g)].map(([, name]) => name);
  return names.map((name) => controls.indexOf(name));
}

const areInOrder = (places: readonly number[]) =>
  places.every((place, index) => place > (index === 0 ? -1 : (places[index - 1] ?? -1)));

test('a talk is read before its page, its bar after all pages, and neither behind a sign-in', async ({ app }) => {
  await enterAsGuest(app);
  const video = await (await playTalk(app, '70119')).elementHandle();
  const [pause, back, share, home] = ['Lire ou mettre en pause', 'Retour', 'Partager', 'Accueil'];
  await expect.poll(async () => areInOrder(await orderOf(app, pause, back, share, home))).toBe(true);

  await app.getByTestId('VideoScreen_ReadTranscriptButton').click();
  await expect(app.getByTestId('Transcript_TimecodeButton').nth(1)).toHaveAccessibleName(/\S, 0:19$/);
  const { violations } = await new AxeBuilder({ page: app }).disableRules('region').analyze();
  expect(violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`))).toEqual([]);
  await app.getByTestId('Transcript_CloseButton').click();

  await app.getByTestId('BottomTab_MyLibrary').click();
  const [open, close] = ['Ouvrir la vidéo', 'Fermer le mini-lecteur'];
  await expect.poll(async () => areInOrder(await orderOf(app, 'Paramètres', home, open, pause, close))).toBe(true);

  await app.getByRole('button', { name: 'Connexion/inscription' }).click();
  await expect(app.getByTestId('AuthScreen')).toBeVisible();
  await expect(app.getByTestId('MiniPlayer_Bar').locator('xpath=ancestor::*[@inert]')).toHaveCount(1);
  await expect(app.getByTestId('MiniPlayer_Video').locator('xpath=ancestor::*[@inert]')).toHaveCount(1);
  // All the while it was the same picture: one that is moved within the page stops.
  expect(await video?.evaluate((element) => element.isConnected)).toBe(true);
});

test("a player's sheet is all that is found until it closes", async ({ app }) => {
  await enterAsGuest(app);
  const seeAlone = async (...controls: readonly string[]) => {
    for (const name of controls) {
      await app.keyboard.press('Tab');
      await expect(app.getByTestId(name)).toBeFocused();
    }
  };
  await playTalk(app, '70119');
  await pressControl(app, 'ControlsPlaybackSpeed');
  await seeAlone('Player_SpeedPickerDone', 'Player_SpeedOption_0.5');
  await app.getByTestId('Player_SpeedPickerDone').click();
  await expect(app.getByTestId('VideoScreen').locator('xpath=ancestor::*[@inert]')).toHaveCount(0);

  await playFirstEpisode(app);
  await app.getByTestId('AudioPlayer_SpeedPickerTrigger').click();
  await seeAlone('AudioPlayer_SpeedPickerDone', 'AudioPlayer_SpeedOption_0.5');
  await app.getByTestId('AudioPlayer_SpeedPickerDone').click();
  await expect(app.getByTestId('AudioPlayer').locator('xpath=ancestor::*[@inert]')).toHaveCount(0);
});
