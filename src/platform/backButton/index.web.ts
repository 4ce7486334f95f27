import { page } from '../page';
import { addSwitch, recordCall } from '../testConsole';
import type { BackButton } from './types';

const listeners: (() => boolean)[] = [];
const exitApp = () => recordCall('backButton', 'exitApp');

// On the window and not in its capture phase: an open modal or dialog hears the key first and keeps it.
page?.addEventListener('keydown', (event) => {
  if (event.key !== 'Escape' || event.isComposing) return;
  if (![...listeners].reverse().some((listener) => listener())) exitApp();
});

addSwitch('pressBack', () => {
  const press = new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true });
  page?.document.body.dispatchEvent(press);
});

export const backButton: BackButton = {
  subscribe(listener) {
    const own = () => listener();
    listeners.push(own);
    return () => {
      const index = listeners.indexOf(own);
      if (index >= 0) listeners.splice(index, 1);
    };
  },
  exitApp,
};
