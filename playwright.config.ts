import os from 'node:os';
import { defineConfig } from '@playwright/test';
import { browserPath } from './e2e/browser';

/** The part of the processors' time that nobody uses, from 0 to 1. */
function idlePart(): number {
  const read = () =>
    os.cpus().map(({ times }) => ({ idle: times.idle, all: Object.values(times).reduce((a, b) => a + b) }));
  const before = read();
  Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, 500);
  const parts = read().map(
    ({ idle, all }, at) => (idle - (before[at]?.idle ?? 0)) / (all - (before[at]?.all ?? 0) || 1),
  );
  return parts.reduce((a, b) => a + b) / parts.length;
}

/** A journey keeps more than one processor busy. Half as many run where others work, too. */
function countWorkers(): number {
  const isWorker = process.env.TEST_WORKER_INDEX !== undefined; // reads this file, too
  return Math.ceil(os.cpus().length * 0.75 * (isWorker || idlePart() > 0.5 ? 1 : 0.5));
}

export default defineConfig({
  testDir: 'e2e',
  testIgnore: 'android/**', // Node's own runner has these
  // Each test has its own server and browser, so they all run side by side.
  fullyParallel: true,
  workers: countWorkers(),
  forbidOnly: process.env.CI !== undefined,
  // A busy machine may hold up one of a hundred journeys; the report names each that needed its second try.
  retries: 1,
  // They end what hangs, not what has to share the machine: a journey names a limit of its own only where a person would
  // notice it.
  timeout: 300_000,
  expect: { timeout: 60_000 },
  outputDir: 'test-results/browser',
  use: {
    viewport: { width: 390, height: 844 },
    locale: 'en-US',
    screenshot: 'only-on-failure',
    // Without its windows the browser now and then forgets a scroll that glides.
    launchOptions: { executablePath: browserPath(), args: ['--disable-smooth-scrolling'] },
  },
});
