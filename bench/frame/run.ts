/*
 * Runs the chosen measurements one after another and prints their figures as they come. All of
 * them share one set of equipment: a server that starts when first asked for, and browsers that
 * are closed after each measurement. Their profile folders stay until the end, when the server has
 * stopped.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import os from 'node:os';
import path from 'node:path';
import { type BrowserContext, chromium } from '@playwright/test';
import { type RunningServer, startServer } from '../../e2e/server';
import type { Bench, Figures } from './figures';

export type Measure = (bench: Bench) => Promise<Figures>;

/** Prints a table of medians. False when nothing has the wanted name or a measurement failed. */
export async function run(
  measures: Readonly<Record<string, Measure>>,
  executablePath: string | undefined,
  wanted = '',
): Promise<boolean> {
  // Part of a name is enough and case doesn't matter; the empty default is part of every name and
  // so chooses all.
  const chosen = Object.entries(measures).filter(([name]) => name.toLowerCase().includes(wanted.toLowerCase()));
  if (chosen.length === 0) {
    console.error(`Nothing is called ${wanted}. There are: ${Object.keys(measures).join(', ')}`);
    return false;
  }
  const equipment = createEquipment(executablePath);
  let isWhole = true;
  console.log(row('median', '', 'at least', 'ratio'));
  for (const [name, measure] of chosen) {
    console.log(`\n${name}`);
    try {
      for (const [what, { ms, leastMs, isCount }] of Object.entries(await measure(equipment))) {
        console.log(
          row(
            `  ${what}`,
            isCount ? inNumbers(ms) : inMs(ms),
            leastMs && inMs(leastMs),
            leastMs && (ms / leastMs).toFixed(1),
          ),
        );
      }
    } catch (error) {
      // A failure is noted and the rest still run; it shows in the result at the end.
      isWhole = false;
      console.log(`  failed: ${error instanceof Error ? error.message : error}`);
    }
    // What still plays or loads in them would slow the next one.
    await equipment.closeBrowsers();
  }
  await equipment.close();
  return isWhole;
}

/**
 * Shares below one keep three places: 0.25 becomes "0.250", while 2400 becomes "2400.0" and 0
 * becomes "0.0".
 */
const inNumbers = (count: number) => count.toFixed(count > 0 && count < 1 ? 3 : 1);

/**
 * Finer the shorter it is: 0.456 gives "0.46 ms", 5.24 gives "5.2 ms" and 1234.6 gives "1,235 ms".
 */
const inMs = (ms: number) =>
  Number.isNaN(ms) ? 'never' : `${ms < 10 ? ms.toFixed(ms < 1 ? 2 : 1) : Math.round(ms).toLocaleString('en')} ms`;

/**
 * An undefined, zero or NaN cell is left blank, which is how a figure without a least time gets
 * two empty columns.
 */
const row = (what: string, ...cells: readonly (string | number | undefined)[]) =>
  what.padEnd(44) + cells.map((cell) => String(cell || '').padStart(11)).join('');

function createEquipment(executablePath?: string): Bench & { closeBrowsers(): Promise<void>; close(): Promise<void> } {
  const folders: string[] = [];
  const browsers: BrowserContext[] = [];
  let server: Promise<RunningServer> | undefined;

  return {
    async browser() {
      const folder = await mkdtemp(path.join(os.tmpdir(), 'vyk-bench-'));
      folders.push(folder);
      const viewport = { width: 390, height: 844 };
      const browser = await chromium.launchPersistentContext(folder, { executablePath, viewport });
      browsers.push(browser);
      return browser;
    },
    async server() {
      // The promise is kept, not its result, so calls that overlap wait for the same start.
      server ??= startServer();
      return (await server).address;
    },
    async closeBrowsers() {
      // `splice(0)` empties the list as it reads it, so the next call finds only browsers opened
      // since.
      await Promise.all(browsers.splice(0).map((browser) => browser.close()));
    },
    async close() {
      // Without a started server there is nothing to stop. Browsers aren't closed here:
      // `closeBrowsers` has to come first, as their profiles lie in the folders that go now.
      await (await server)?.close();
      await Promise.all(folders.map((folder) => rm(folder, { recursive: true, force: true, maxRetries: 3 })));
    },
  };
}
