// What goes into the Android package, started and used without a phone. `node --test`, from the project's folder.
import assert from 'node:assert/strict';
import { execFileSync } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { createRequire } from 'node:module';
import os from 'node:os';
import path from 'node:path';
import { after, before, test } from 'node:test';
import { pathToFileURL } from 'node:url';
import { newShelf, startPhone } from './phone.mjs';

const root = process.cwd();
const { main } = createRequire(path.join(root, 'package.json'))('./package.json');
const app = mkdtempSync(path.join(os.tmpdir(), 'vyk-android-'));
let server;

// The makers' services take part, so that what the app calls of them is checked against their native sources.
const IDENTIFIERS = {
  EXPO_PUBLIC_CLEVERTAP_ACCOUNT_ID: 'account',
  EXPO_PUBLIC_EMBRACE_APP_ID: 'app',
  EXPO_PUBLIC_GOOGLE_CLIENT_ID: 'client',
};

/** The same step that Gradle takes, with code that can be read; it names no channel either. */
function bundle() {
  const output = ['--bundle-output', path.join(app, 'index.android.bundle'), '--assets-dest', path.join(app, 'res')];
  const options = ['--platform', 'android', '--dev', 'false', '--minify', 'false', '--entry-file', main, ...output];
  const { EXPO_PUBLIC_CHANNEL: _, ...environment } = process.env;
  execFileSync(path.join(root, 'node_modules/.bin/expo'), ['export:embed', ...options], {
    cwd: root,
    env: { ...environment, ...IDENTIFIERS, EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1' },
    stdio: ['ignore', 'ignore', 'inherit'],
  });
}

before(async () => {
  bundle();
  const { tsImport } = await import('tsx/esm/api');
  const { startServer } = await tsImport('./services/server.ts', pathToFileURL(`${root}/`).href);
  server = await startServer({ port: 0, appFolder: app });
});
after(async () => {
  await server?.close();
  rmSync(app, { recursive: true, force: true });
  setImmediate(() => process.exit()); // phones have no end
});

function start({ shelf = newShelf(), ...options } = {}) {
  // Else home invites to notifications after a few seconds, over whatever a test is about to press.
  shelf.plain.set('clever-tap-state', JSON.stringify({ state: { showNotificationBanner: false } }));
  return startPhone({ root, app, services: `http://localhost:${server.port}`, shelf, ...options });
}
const pause = (ms) => new Promise((resolve) => setTimeout(resolve, ms));
const videoOf = (phone) => phone.all().find(({ name }) => name === 'RCTVideo');

async function enterAsGuest(phone) {
  await phone.until(() => phone.has('WelcomeScreen'), 'the first screen');
  await phone.until(() => !phone.has('SplashScreen'), 'the end of the splash');
  await pause(500);
  phone.tap('Next');
  await phone.until(() => phone.has('Topics_SkipWrapper'), 'the topics');
  phone.tap('SkipSignInLink', 'Topics_SkipWrapper');
  await phone.until(() => phone.has('AuthScreen'), 'signing in');
  phone.tap('SkipSignInLink', 'AuthScreen');
  await phone.until(() => phone.has('Ribbon_newest'), 'home');
}

/** What native code cannot take: text outside of a text view, pictures that are not in the package. */
function findBadViews(phone) {
  const pictures = phone.all().flatMap(({ props }) => [props.source, props.src].flat().map((source) => source?.uri));
  const lost = pictures.filter((uri) => uri && !uri.includes(':') && !resourceOf(phone, uri));
  const isText = ({ name }) => name === 'RCTText' || name === 'RCTVirtualText';
  const loose = phone.all().filter((view) => !isText(view) && view.children.some(({ name }) => name === 'RCTRawText'));
  return [...new Set(lost), ...loose.map(({ children }) => children[0].props.text)];
}

function resourceOf(phone, name) {
  try {
    return phone.resource(name);
  } catch {
    return undefined;
  }
}

async function playFirstTalk(phone) {
  const card = phone.all([phone.look('Ribbon_newest')]).find(({ props }) => /^ContentThumb_\d+$/.test(props.testID));
  phone.tap(card.props.testID);
  await phone.until(() => phone.has('VideoScreenPlayButton_Play'), 'the page of the talk');
  await pause(500);
  phone.tap('VideoScreenPlayButton_Play');
  await phone.until(() => phone.player()?.isPlaying(), 'the talk');
  return phone.player();
}

const find = (phone, pattern) => phone.all().find(({ props }) => pattern.test(props.testID));

async function playFirstEpisode(phone) {
  // It brings the episodes that follow.
  await phone.until(() => phone.log.some(([, text]) => text.includes('✅ Completed')), 'the first sync');
  phone.tap('BottomTab_Podcasts');
  await phone.until(() => find(phone, /^PodcastCover_/), 'the covers');
  phone.tap(find(phone, /^PodcastCover_/).props.testID);
  await phone.until(() => find(phone, /^PodcastEpisodeListItem_/), 'the episodes');
  await pause(500);
  phone.tap(find(phone, /^PodcastEpisodeListItem_/).props.testID);
  await phone.until(() => phone.player()?.isPlaying(), 'the episode');
  return phone.player();
}

const assertSound = (phone) => assert.deepEqual([phone.errors, phone.rejections], [[], []]);

test('from the first start to a talk in full screen, and back home after a restart', async () => {
  const shelf = newShelf();
  const phone = await start({ shelf });
  await enterAsGuest(phone);
  assert.deepEqual(findBadViews(phone), []);
  assert.equal(
    phone.world.__app,
    undefined,
    'a package that Gradle builds is for users, without the switches for tests',
  );

  phone.tap('ContentDropDown_MenuButton');
  await phone.until(() => phone.has('ContentDropDown_Overlay'), 'the menu of a talk');
  phone.tap('ContentDropDown_Overlay', undefined, true);
  await pause(500);
  assert.ok(phone.has('ContentDropDown_Overlay'), 'a double tap opens the menu and closes nothing');
  phone.tap('ContentDropDown_Overlay');
  await phone.until(() => !phone.has('ContentDropDown_Overlay'), 'the end of the menu');

  const player = await playFirstTalk(phone);
  assert.match(player.uri, /^https:.*\.m3u8$/);
  await phone.until(() => phone.has('Player_ControlsShow'), 'the controls');
  phone.tap('Player_ControlsShow');
  await phone.until(() => phone.has('Player_ControlsHide'), 'the shown controls');
  phone.tap('ControlsMaximize');
  await phone.until(() => phone.has('ControlsMinimize'), 'full screen');
  phone.send('hardwareBackPress');
  await phone.until(() => !phone.has('ControlsMinimize'), 'the end of full screen');
  assertSound(phone);

  const again = await start({ shelf });
  await again.until(() => again.has('Ribbon_newest'), 'home, straight away');
  assert.deepEqual(again.errors, []);
});

test('an episode plays with what the phone offers, the next one follows in place, and a failed one is had anew', async () => {
  const phone = await start();
  await enterAsGuest(phone);
  const player = await playFirstEpisode(phone);
  assert.equal(videoOf(phone).props.showNotificationControls, true);
  assert.match(player.uri, /podcasts/);
  await phone.until(() => phone.has('ControlsPlayPause'), 'the controls');
  const pageHeight = () => phone.look('AudioPlayer').props.height;
  assert.equal(pageHeight(), phone.screen.height, 'the page reaches below the system bars');
  const insets = { top: 0, right: 0, bottom: 0, left: 0 };
  const resize = async (width, height) => {
    const area = phone.all().find(({ name }) => name === 'RNCSafeAreaProvider');
    phone.emit(area, 'topInsetsChange', { insets, frame: { x: 0, y: 0, width, height } });
    await pause(100);
  };
  await resize(240, 135);
  assert.equal(pageHeight(), phone.screen.height, 'a picture in picture leaves the page as it is');
  await resize(412, 450);
  assert.equal(pageHeight(), 450, 'the page fits into half of a divided screen');
  await resize(phone.screen.width, phone.screen.height);
  const minimize = async () => {
    await phone.until(() => phone.has('AudioPlayer_Minimize'), 'its page');
    phone.tap('AudioPlayer_Minimize');
    await phone.until(() => phone.has('AudioPlayerMini'), 'the bar');
  };
  await minimize();
  const first = player.uri;
  player.end();
  await phone.until(() => player.uri !== first && player.isPlaying(), 'the next episode');

  // Back to the episode that had followed by itself, from one that the same was to follow.
  const rows = phone.all().filter(({ props }) => /^PodcastEpisodeListItem_/.test(props.testID));
  const [top, middle, bottom] = rows.map(({ props }) => props.testID);
  const isPlaying = (row) => player.uri.endsWith(`/${row.split('_')[1]}.mp3`) && player.isPlaying();
  for (const row of [top, middle]) {
    phone.tap(row);
    await phone.until(() => isPlaying(row), 'the episode');
    await minimize();
  }
  player.end();
  await phone.until(() => isPlaying(bottom), 'the episode below it');

  player.fail();
  await pause(100);
  phone.tap('AudioPlayerMini_PlayPause');
  await pause(100);
  if (!player.isPlaying()) phone.tap('AudioPlayerMini_PlayPause');
  await phone.until(player.isPlaying, 'the same episode');
  assert.equal(phone.player(), player);
  assertSound(phone);
});

test('in the pocket the next talk begins, and its broken stream plays on with the network', async () => {
  const phone = await start();
  await enterAsGuest(phone);
  const player = await playFirstTalk(phone);
  const { uri } = player;
  phone.leaveApp();
  player.end();
  await phone.until(() => player.uri !== uri && player.isPlaying(), 'the next talk');
  player.playTo(60);
  phone.setConnected(false);
  player.fail();
  await pause(500);
  assert.equal(player.isPlaying(), false);
  phone.setConnected(true);
  await phone.until(() => player.isPlaying() && Math.round(player.timeSec) === 60, 'the same second');
  assert.equal(player.isMuted, false);
  player.playTo(70);
  phone.returnToApp();
  await pause(1_000);
  assert.deepEqual([phone.player() === player, player.isPlaying(), Math.round(player.timeSec)], [true, true, 70]);
  assertSound(phone);
});

test('in the pocket the next episode begins; once broken, it plays on for the lock screen, not for a return or without headphones', async () => {
  const phone = await start();
  await enterAsGuest(phone);
  const player = await playFirstEpisode(phone);
  const { uri } = player;
  phone.leaveApp();
  await pause(100);
  player.end();
  await phone.until(() => player.uri !== uri && player.isPlaying(), 'the next episode');
  player.playTo(60);
  player.fail();
  await pause(500);
  assert.equal(player.isPlaying(), false);
  player.pressPlayOnLockScreen();
  await phone.until(() => player.isPlaying() && Math.round(player.timeSec) === 60, 'the same second');

  await pause(500);
  player.playTo(70);
  phone.setConnected(false);
  player.fail();
  await pause(500);
  player.pressPlayOnLockScreen();
  await pause(500);
  assert.equal(player.isPlaying(), false);
  phone.setConnected(true);
  await phone.until(() => player.isPlaying() && Math.round(player.timeSec) === 70, 'the same second, with the network');
  phone.returnToApp();
  await pause(1_000);
  assert.deepEqual([phone.player() === player, player.isPlaying()], [true, true]);

  const second = player.uri;
  phone.leaveApp();
  player.end();
  await phone.until(() => player.uri !== second && player.isPlaying(), 'the third episode');
  player.fail();
  await pause(500);
  phone.returnToApp();
  await pause(1_000);
  assert.equal(player.isPlaying(), false, 'it waits for a press');
  phone.tap('ControlsPlayPause');
  await phone.until(player.isPlaying, 'the third episode again');
  phone.leaveApp();
  phone.setConnected(false);
  player.fail();
  await pause(500);
  player.pullHeadphones();
  await pause(100);
  phone.setConnected(true);
  await pause(500);
  assert.equal(player.isPlaying(), false, 'without headphones it stays silent');
  phone.returnToApp();
  await pause(1_000);
  phone.tap('ControlsPlayPause');
  await phone.until(player.isPlaying, 'the third episode, from the loudspeaker');
  assertSound(phone);
});

test('headphones out, another app’s music and the small window’s X pause a talk; a call or a failure doesn’t', async () => {
  const phone = await start();
  await enterAsGuest(phone);
  const player = await playFirstTalk(phone);
  const isShownPlaying = () => videoOf(phone).props.paused === false;
  player.playTo(10);
  player.takeCall();
  await pause(500);
  player.endCall();
  assert.equal(isShownPlaying(), true);
  for (const stop of [player.pullHeadphones, player.loseFocus]) {
    stop();
    await phone.until(() => !isShownPlaying(), 'the pause');
    phone.tap('ControlsPlayPause');
    await phone.until(() => isShownPlaying() && player.isPlaying(), 'the talk again');
  }
  player.fail();
  await phone.until(() => phone.player() !== player && phone.player().isPlaying(), 'a new player');
  phone.leaveApp();
  phone.player().closeSmallWindow();
  await pause(500);
  phone.returnToApp();
  await phone.until(() => !isShownPlaying(), 'the pause');
  assert.equal(phone.player().isPlaying(), false);

  phone.tap('ControlsPlayPause');
  const broken = phone.player();
  await phone.until(broken.isPlaying, 'the talk once more');
  phone.setConnected(false);
  broken.fail();
  await pause(100);
  broken.pullHeadphones();
  await pause(100);
  phone.setConnected(true);
  await phone.until(() => phone.player() !== broken, 'a new player');
  await pause(500);
  assert.equal(phone.player().isPlaying(), false, 'without headphones it stays silent');
  phone.tap('ControlsPlayPause');
  await phone.until(phone.player().isPlaying, 'the talk, from the loudspeaker');
  assertSound(phone);
});

test('the system can start the app for its background task alone', async () => {
  const phone = await start({ isInBackground: true });
  const executionInfo = { eventId: '1', taskName: 'BACKGROUND_DATA_SYNC' };
  phone.module('ExpoTaskManager').emit('TaskManager.executeTask', { data: {}, error: null, executionInfo });
  const isDone = () => phone.calls.find(([name]) => name === 'ExpoTaskManager.notifyTaskFinishedAsync');
  await phone.until(isDone, 'the end of the task');
  assert.equal(isDone()[2].result, 1);
  assert.deepEqual(phone.errors, []);
});

test('swiped away and opened again, the app tells the new window the style of its system buttons', async () => {
  const phone = await start();
  await phone.until(() => phone.has('WelcomeScreen'), 'the first screen');
  const styles = () => phone.calls.filter(([name]) => name === 'ExpoNavigationBar.setStyle').map(([, style]) => style);
  const [style, ...more] = styles();
  assert.deepEqual([typeof style, more], ['string', []]);
  phone.replaceWindow();
  await phone.until(() => phone.has('WelcomeScreen') && styles().length > 1, 'the style, once more');
  assert.deepEqual(styles(), [style, style]);
  assertSound(phone);
});

test('an error that nobody caught is reported, and the app runs on', async () => {
  const phone = await start();
  await phone.until(() => phone.has('WelcomeScreen'), 'the first screen');
  await phone.until(() => !phone.has('SplashScreen'), 'the end of the splash');
  await pause(500);
  phone.world.ErrorUtils.reportFatalError(new phone.world.Error('nobody caught this'));
  await phone.until(() => phone.calls.some((call) => call.includes('nobody caught this')), 'the report');
  await pause(500);
  phone.tap('Next');
  await phone.until(() => phone.has('Topics_SkipWrapper'), 'the topics');
  assert.deepEqual(phone.errors, []);
});
