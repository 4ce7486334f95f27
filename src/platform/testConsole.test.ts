import { afterEach, expect, test, vi } from 'vitest';

afterEach(() => {
  vi.unstubAllEnvs();
  vi.unstubAllGlobals();
  vi.resetModules();
});

test('a production build offers no console, takes no faults and heeds no address', async () => {
  const page = { localStorage: { getItem: () => '{"sqlite.open":"error"}', removeItem: () => {} } };
  vi.stubGlobal('window', page);
  vi.stubGlobal('localStorage', page.localStorage);
  vi.stubGlobal('location', { search: '?model=Other' });

  const inDevelopment = await import('./testConsole');
  expect(window).toHaveProperty('__platform');
  expect(inDevelopment.overrideOf('model')).toBe('Other');
  await expect(inDevelopment.passFault('sqlite', 'open')).rejects.toThrow('as asked for');

  vi.resetModules();
  Reflect.deleteProperty(page, '__platform');
  vi.stubEnv('EXPO_PUBLIC_CHANNEL', 'production');
  const inProduction = await import('./testConsole');
  inProduction.recordCall('haptics', 'impact');
  expect(inProduction.calls).toEqual([]);
  expect(window).not.toHaveProperty('__platform');
  expect(inProduction.overrideOf('model')).toBeUndefined();
  await inProduction.passFault('sqlite', 'open');
});
