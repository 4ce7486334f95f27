import { facts } from '@/platform/facts';
import './globals';

const beforeDash = (text: string): string => text.split('-', 1)[0] ?? '';

/** Fills the version's globals from the facts of the build. */
export function refresh(): void {
  const { version, buildNumber } = facts.facts;
  globalThis.VERSION = version;
  globalThis.VERSION_NAME_FULL = beforeDash(VERSION);
  globalThis.APP_VERSION = beforeDash(VERSION_NAME_FULL);
  globalThis.BUILD_VERSION = buildNumber;
  globalThis.CODE_VERSION = '';
  globalThis.ENV_STR = __E2E__ ? 'e2e' : __STAGING__ ? 'staging' : globalThis.__CLI__ ? 'cli' : 'production';
  globalThis.VERSION_STR = `${APP_VERSION} (${BUILD_VERSION})${__PROD__ ? '' : ` [${ENV_STR.toUpperCase()}]`}`;
}

refresh();

/** Sent with every request to the maker's services, those for pictures too, so that they know which app asks. */
export const appVersionHeaders: Readonly<Record<string, string>> = {
  ...(APP_VERSION && { 'X-VYK-app-version': APP_VERSION }),
  ...(BUILD_VERSION && { 'X-VYK-build-number': BUILD_VERSION }),
};
