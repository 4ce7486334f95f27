import { spawn } from 'node:child_process';
import { mkdtemp, readFile, rm } from 'node:fs/promises';
import os from 'node:os';
import path from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { chromium, type Page } from '@playwright/test';

const LOOK_MS = 200;
const FINISHED = 'measured';

/**
 * Readies a page, then leaves it alone with `work`, the source of an expression in the page. A connected test tool has
 * the browser record the traffic: each byte that the page reads then takes it several times as long as a person's.
 */
export async function unwatched<T>(ready: (page: Page) => Promise<unknown>, work: string): Promise<T> {
  const folder = await mkdtemp(path.join(os.tmpdir(), 'vyk-bench-'));
  const options = ['--headless=new', '--no-first-run', '--window-size=390,844'];
  if (process.getuid?.() === 0) options.push('--no-sandbox'); // it doesn't start for this user otherwise
  const child = spawn(
    process.env.CHROMIUM ?? chromium.executablePath(),
    [...options, `--user-data-dir=${folder}`, '--remote-debugging-port=0', 'about:blank'],
    { stdio: 'ignore', detached: true },
  );
  const ended = new Promise((resolve) => child.once('exit', resolve));
  try {
    const address = await until(async () => {
      const [port] = (await readFile(path.join(folder, 'DevToolsActivePort'), 'utf8')).split('\n');
      return port && `http://127.0.0.1:${port}`;
    });
    const visit = async <R>(look: (page: Page) => Promise<R>) => {
      const browser = await chromium.connectOverCDP(address);
      const page = browser.contexts()[0]?.pages()[0];
      if (!page) throw new Error('the browser has no page');
      return look(page).finally(() => browser.close()); // only the connection
    };
    await visit(async (page) => {
      await ready(page);
      await page.evaluate(`setTimeout(async () => {
        window.measured = await Promise.resolve(${work}).catch((error) => ({ error: String(error) }));
        document.title = '${FINISHED}';
      }, ${LOOK_MS * 5})`);
    });
    await until(async () => (await (await fetch(`${address}/json/list`)).text()).includes(`"title": "${FINISHED}"`));
    const measured = await visit((page) => page.evaluate<T & { readonly error?: string }>('window.measured'));
    if (measured.error) throw new Error(measured.error);
    return measured;
  } finally {
    // The command may be a script that has started the browser: all of its group goes.
    if (child.pid) process.kill(-child.pid);
    await ended;
    await rm(folder, { recursive: true, force: true, maxRetries: 3 });
  }
}

async function until<T>(look: () => Promise<T>, patienceMs = 60_000): Promise<NonNullable<T>> {
  for (const start = Date.now(); Date.now() - start < patienceMs; await wait(LOOK_MS)) {
    const found = await look().catch(() => undefined);
    if (found) return found;
  }
  throw new Error('the browser does not answer');
}
