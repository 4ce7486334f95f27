import { pagePermission } from '../notificationPermission/pagePermission';
import { page } from '../page';
import { addSwitch, overrideOf, recordCall } from '../testConsole';
import type { Links } from './types';

const listeners = new Set<(url: string) => void>();
addSwitch('openLink', (url: string) => {
  for (const listener of [...listeners]) listener(url);
});

/** As on a phone without an app for the address. */
let isRefusing = false;
addSwitch('refuseLinks', (refuse: boolean) => {
  isRefusing = refuse;
});

const isWebAddress = (url: string) => /^https?:/i.test(url);
/** What every browser hands on; a store's or another app's own scheme finds nobody. */
const canOpen = (url: string) => isWebAddress(url) || /^(mailto|tel|sms):/i.test(url);

/** A new tab has no worker before its network yet, so it goes straight to where this server plays our hosts. */
function reachable(url: string): string {
  const { hostname, pathname, search, hash } = new URL(url);
  return hostname.endsWith('.example') ? `/~${hostname}${pathname}${search}${hash}` : url;
}

/** `?link=` in the page's address stands for the link that started the app. */
function takeInitial(): string | null {
  const link = overrideOf('link') ?? null;
  if (link !== null && page) {
    const address = new URL(page.location.href);
    address.searchParams.delete('link');
    page.history.replaceState(page.history.state, '', address);
  }
  return link;
}

async function open(url: string): Promise<boolean> {
  recordCall('links', 'open', [url]);
  if (!page || isRefusing || !canOpen(url)) return false;
  if (isWebAddress(url)) page.open(reachable(url), '_blank', 'noopener');
  else page.location.assign(url);
  return true;
}

export const links: Links = {
  initial: async () => takeInitial(),
  subscribe(listener) {
    const own = (url: string) => listener(url);
    listeners.add(own);
    return () => listeners.delete(own);
  },
  canOpen: async (url) => canOpen(url),
  open,
  openBrowser: async (url) => isWebAddress(url) && open(url),
  async openSystemSettings() {
    recordCall('links', 'openSystemSettings');
    if (page) void pagePermission.showSettings();
  },
};
