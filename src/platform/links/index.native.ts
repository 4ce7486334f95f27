import { getCustomTabsSupportingBrowsersAsync, openBrowserAsync } from 'expo-web-browser';
import { Linking } from 'react-native';
import { wasRestarted } from '../restart';
import type { Links } from './types';

const isTrue = () => true;
const isFalse = () => false;

/** Named, since without a name the system would hand an address that the app claims straight back to the app. */
async function openBrowser(url: string): Promise<boolean> {
  const { preferredBrowserPackage, defaultBrowserPackage, browserPackages } =
    await getCustomTabsSupportingBrowsersAsync();
  const browserPackage = preferredBrowserPackage || defaultBrowserPackage || browserPackages[0];
  if (!browserPackage) return false;
  await openBrowserAsync(url, { browserPackage });
  return true;
}

export const links: Links = {
  initial: async () => ((await wasRestarted().catch(isFalse)) ? null : Linking.getInitialURL()),
  subscribe(listener) {
    const subscription = Linking.addEventListener('url', ({ url }) => listener(url));
    return () => subscription.remove();
  },
  canOpen: (url) => Linking.canOpenURL(url).catch(isFalse),
  open: (url) => Linking.openURL(url).then(isTrue, isFalse),
  openBrowser: (url) => openBrowser(url).catch(isFalse),
  openSystemSettings: () => Linking.openSettings(),
};
