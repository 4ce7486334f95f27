import { existsSync } from 'node:fs';
import { defineConfig } from '@playwright/test';

const INSTALLED = '/usr/bin/chromium';

export default defineConfig({
  testDir: 'e2e',
  testIgnore: 'android/**', // Node's own runner has these
  // Each test has its own server and browser, so they all run side by side.
  fullyParallel: true,
  forbidOnly: process.env.CI !== undefined,
  // A busy machine may hold up one of a hundred journeys; the report names each that needed its second try.
  retries: process.env.CI ? 1 : 0,
  timeout: 45_000,
  expect: { timeout: 10_000 },
  outputDir: 'test-results/browser',
  use: {
    viewport: { width: 390, height: 844 },
    locale: 'en-US',
    screenshot: 'only-on-failure',
    launchOptions: { executablePath: process.env.CHROMIUM || (existsSync(INSTALLED) ? INSTALLED : undefined) },
  },
});
