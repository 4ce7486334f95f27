/*
 * Checks the version globals and request headers derived from a mocked pre-release build.
 */
import { expect, it, vi } from 'vitest';

vi.mock('@/platform/facts', () => ({
  facts: { facts: { version: '7.2.0-beta.3', buildNumber: '1234', isStaging: true, isProduction: false } },
}));

it('services hear of a trial version by the number of its release', async () => {
  // Loading the module runs `refresh`, which sets the globals compared below.
  const { appVersionHeaders } = await import('./version');
  expect(appVersionHeaders).toEqual({ 'X-VYK-app-version': '7.2.0', 'X-VYK-build-number': '1234' });
  expect([VERSION, APP_VERSION, VERSION_STR]).toEqual(['7.2.0-beta.3', '7.2.0', '7.2.0 (1234) [STAGING]']);
});
