import { page } from '../page';
import { addSwitch, recordCall } from '../testConsole';
import { pressBack } from './pressBack';
import type { BackButton } from './types';

const listeners: (() => boolean)[] = [];
const exitApp = () => recordCall('backButton', 'exitApp');

// When the key is let go, as the toolkit's modals do it, and on the window behind them: an open modal or dialog hears
// the press first and keeps it.
page?.addEventListener('keyup', (event) => {
  if (event.key !== 'Escape' || event.isComposing) return;
  if ([...listeners].reverse().some((listener) => listener())) return;
  exitApp();
  isUnanswered = true;
});

addSwitch('pressBack', pressBack);

// Where the app has a browser's tab to itself, the browser's own Back is the phone's key: each press takes one of the
// entries that lie on top of the page's own. They are laid there while the user taps, since a browser passes over
// entries that a page made by itself.
const ENTRIES = 10;
let isUnanswered = false;
const tab = page && page.parent === page ? page : undefined;
const entryNumber = (): number => tab?.history.state?.entry ?? 0;

function layEntries(): void {
  for (let entry = entryNumber() + 1; entry <= ENTRIES; entry++) tab?.history.pushState({ entry }, '');
}

/** To the page before the app, where there is one. */
function leavePage(): void {
  if (entryNumber() < ENTRIES) tab?.history.go(-(entryNumber() + 1));
}

tab?.addEventListener('click', layEntries, true);
tab?.addEventListener('popstate', () => {
  isUnanswered = false;
  pressBack();
  if (isUnanswered) return leavePage();
  // Firefox passes over entries that nobody tapped on: one press may take all ten.
  if (entryNumber() === 0) layEntries();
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
