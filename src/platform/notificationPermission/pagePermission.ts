// The permission as the browser plays it: kept over reloads, and asked for in a dialog that takes the app's place.
import { coverApp } from '../appState/pageState';
import { type DialogContent, openDialog } from '../dialog/openDialog';
import { facts } from '../facts';
import { addSwitch } from '../testConsole';
import type { PermissionStatus } from './types';

const ASKS_FROM = 33; // Android 13; before it, everyone may post until the user forbids it
const KEY = 'platform.notificationPermission';

let stored = (globalThis.localStorage?.getItem(KEY) ?? null) as PermissionStatus | null;

function store(status: PermissionStatus): void {
  stored = status;
  globalThis.localStorage?.setItem(KEY, status);
}

const status = (): PermissionStatus => stored ?? (facts.facts.apiLevel >= ASKS_FROM ? 'denied' : 'granted');

/** As on a phone, the app is in the background while the system has the screen, and hears of the answer on its return. */
function askOutsideApp(title: string, text: string, refusal: string, refused: PermissionStatus): Promise<void> {
  const uncover = coverApp();
  const testID = 'NotificationPermission';
  return new Promise((resolve) => {
    const answer = (given: PermissionStatus) => () => {
      store(given);
      uncover();
      resolve();
    };
    const actions: DialogContent['actions'] = [
      { text: refusal, testID: `${testID}_Deny`, onPress: answer(refused) },
      { text: 'Allow', testID: `${testID}_Allow`, look: 'strong', onPress: answer('granted') },
    ];
    openDialog({ testID, title, text, actions });
  });
}

export const pagePermission = {
  status,
  /** The second refusal is the last: from then on only the settings help, which are shown where `fallback` allows. */
  async ask(fallback: boolean): Promise<void> {
    const now = status();
    if (now === 'denied') {
      const refused = stored === 'denied' ? 'blocked' : 'denied';
      await askOutsideApp('Allow VYK to send you notifications?', '', 'Don’t allow', refused);
    } else if (now === 'blocked' && fallback) {
      await pagePermission.showSettings();
    }
  },
  /** The page of the system's settings that belongs to the app. */
  showSettings: () =>
    askOutsideApp(
      'Settings',
      status() === 'granted' ? 'VYK may send you notifications.' : 'VYK may not send you notifications.',
      'Don’t allow',
      'blocked',
    ),
};

addSwitch('setNotificationPermission', store);
