import { page } from '../page';
import { addSwitch, recordCall } from '../testConsole';
import type { BackButton } from './types';

const listeners: (() => boolean)[] = [];
const exitApp = () => recordCall('backButton', 'exitApp');

// When the key is let go, as the toolkit's modals do it, and on the window behind them: an open modal or dialog hears
// the press first and keeps it.
page?.addEventListener('keyup', (event) => {
  if (event.key !== 'Escape' || event.isComposing) return;
  if (![...listeners].reverse().some((listener) => listener())) exitApp();
});

addSwitch('pressBack', () => {
  page?.document.body.dispatchEvent(new KeyboardEvent('keyup', { key: 'Escape', bubbles: true }));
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
