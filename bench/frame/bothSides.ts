import { mkdir, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { bundle, ROOT } from '../../e2e/bundle';
import { mountFile } from '../../e2e/mountPage';
import type { Bench, Figures } from './figures';

/** What a file in `bench/work` exports and also puts on the page: milliseconds by what was measured. */
export type Work = (file: Uint8Array) => Promise<Readonly<Record<string, number>>>;

declare global {
  interface Window {
    work: Work;
  }
}

const FOLDER = path.join(ROOT, 'dist', 'bench');

/** The table of figures stays free of what the app tells its developers. */
async function quietly<T>(run: () => Promise<T>): Promise<T> {
  const { log, info } = console;
  console.log = console.info = () => {};
  try {
    return await run();
  } finally {
    Object.assign(console, { log, info });
  }
}

/**
 * Runs database work in a real browser, where the files last, and in Node, where the same engine has them in memory.
 * `file` is a database to work on.
 */
export async function bothSides(bench: Bench, name: string, file = new Uint8Array()): Promise<Figures> {
  const source = `bench/work/${name}.ts`;
  await mkdir(FOLDER, { recursive: true });

  const module = path.join(FOLDER, `${name}.mjs`);
  await writeFile(module, await bundle(source, 'node'));
  const { work }: { work: Work } = await import(pathToFileURL(module).href);
  const inMemory = await quietly(() => work(file));

  const database = path.join(FOLDER, `${name}.db`);
  await writeFile(database, file);
  const context = await bench.browser();
  const page = await context.newPage();
  await page.route('**/file', (route) => route.fulfill({ path: database }));
  await mountFile(page, source);
  const inBrowser = await page.evaluate(async () => {
    const answer = await fetch('/file');
    return window.work(new Uint8Array(await answer.arrayBuffer()));
  });
  await context.close();
  return Object.fromEntries(Object.entries(inBrowser).map(([what, ms]) => [what, { ms, leastMs: inMemory[what] }]));
}
