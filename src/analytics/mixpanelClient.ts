import '@/core/version';
import { getAppLocale, getCurrentLocale, getSystemLocale } from '@/i18n/locale';
import { HOSTS } from '@/platform/hosts';
import { createMixpanel } from '@/platform/mixpanel';
import type { MixpanelClient } from '@/platform/mixpanel/types';
import { setCustomPropertyFixer, setMixpanel } from './mixpanelSlot';

/** Tokens name a project and open nothing. A build for another project changes them here. */
const PROJECTS = {
  production: { token: '7c1f0a9be24d4f6fa3d85b6c09e1d270', serverUrl: HOSTS.events },
  other: { token: '2e90b75d16c84a3b8f47d2ca610f9e5b', serverUrl: HOSTS.events },
};

/** Makes the app's one client of product analytics and hands it to the event helpers. */
export function setUpMixpanel(): MixpanelClient {
  const { token, serverUrl } = __PROD__ ? PROJECTS.production : PROJECTS.other;
  const superProperties = { $app_version_string: APP_VERSION, product: 'Android App' };
  const client = createMixpanel({ token, serverUrl, superProperties, isLogging: __STAGING__ });
  client
    .registerSuperProperties({ ...superProperties, system_language: getSystemLocale() })
    .catch((error: unknown) => console.warn('[Mixpanel] super properties', error));
  setMixpanel(client);
  setCustomPropertyFixer((properties) => ({
    system_language: getCurrentLocale(),
    ...properties,
    language_parameter_value: getAppLocale(),
  }));
  return client;
}
