/*
 * Loads the platform facilities in Node and calls them there, expecting plain defaults in place of
 * a failure. The import lines are part of the check, since a module that touched the page while
 * loading would fail before the test began.
 */
import { expect, test } from 'vitest';
import { alert } from './alert';
import { appState } from './appState';
import { backButton } from './backButton';
import { connectivity } from './connectivity';
import { keyboard } from './keyboard';
import { layoutDirection } from './layoutDirection';
import { links } from './links';
import { screen } from './screen';
import { share } from './share';
import { VideoView } from './videoView';

// The logic of the app is tested in Node, and it imports all of these.
test('the facilities load and answer where there is no page', async () => {
  expect(appState.current()).toBe('active');
  expect(screen.current().width).toBeGreaterThan(0);
  expect(layoutDirection.isRtl()).toBe(false);
  expect(await links.initial()).toBeNull();
  expect(await links.open('https://www.vyk.example/')).toBe(false);
  expect(await share.share('a text')).toEqual({ outcome: 'notShared' });
  expect(VideoView).toBeTypeOf('function');
  alert.show('title');
  keyboard.dismiss();
  // Subscribes and unsubscribes at once; like the two calls before it, this only has to run
  // without throwing.
  backButton.subscribe(() => true)();
  await expect.poll(() => connectivity.current().isConnected).toBe(true);
});
