// What a fresh clone lacks: the dependencies, and a browser for the tests. Plain Node, since nothing is installed yet.
import { spawn, spawnSync } from 'node:child_process';
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { createInterface } from 'node:readline';

export const ROOT = path.resolve(import.meta.dirname, '..');

/**
 * Runs a command to its end with our own output; a signal to us ends it too. Of what it says, lines that fit one of the
 * `expected` patterns stay away, so that a newcomer reads only what is new.
 */
export function run(command, args, { expected, ...options } = {}) {
  return new Promise((resolve) => {
    const stdio = expected ? ['inherit', 'pipe', 'inherit'] : 'inherit';
    const child = spawn(command, args, { cwd: ROOT, stdio, ...options });
    if (expected) {
      createInterface({ input: child.stdout }).on('line', (line) => {
        if (!expected.some((pattern) => pattern.test(line))) console.log(line);
      });
    }
    const forward = (signal) => {
      child.kill(signal);
      process.exit(128 + os.constants.signals[signal]);
    };
    process.once('SIGTERM', forward);
    process.once('SIGINT', forward);
    child.once('error', (error) => {
      console.error(`${command}: ${error.message}`);
      resolve(127);
    });
    child.once('close', (code) => {
      process.off('SIGTERM', forward);
      process.off('SIGINT', forward);
      resolve(code ?? 1);
    });
  });
}

export const bin = (name) => path.join(ROOT, 'node_modules', '.bin', name);

/** What our patches of other packages say, and where the last install noted it. */
export const readPatches = () => {
  const folder = path.join(ROOT, 'patches');
  return readdirSync(folder)
    .map((name) => readFileSync(path.join(folder, name), 'utf8'))
    .join('');
};
export const PATCHES_NOTE = path.join(ROOT, 'node_modules', '.patches');

/** True when what is installed differs from what the lock names, or lacks one of our patches. */
function isInstallNeeded() {
  const installed = path.join(ROOT, 'node_modules', '.package-lock.json');
  if (!existsSync(installed)) return true;
  if (!existsSync(PATCHES_NOTE) || readFileSync(PATCHES_NOTE, 'utf8') !== readPatches()) return true;
  const read = (file) => JSON.parse(readFileSync(file, 'utf8')).packages;
  const have = read(installed);
  return Object.entries(read(path.join(ROOT, 'package-lock.json'))).some(
    ([name, wanted]) => name !== '' && !wanted.optional && have[name]?.version !== wanted.version,
  );
}

export async function ensureDependencies() {
  if (!isInstallNeeded()) return;
  console.log('Installing the dependencies (takes some minutes)');
  const code = await run('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error'], {
    expected: [/^$/, /^> /], // names the steps of our own install
  });
  if (code !== 0) process.exit(code);
}

/** The first is Chromium without the windows that nobody sees here: a journey needs a third less of the processors. */
const BROWSERS = [
  'chromium-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome-stable',
  'google-chrome',
  'chrome',
];

function browserOnPath() {
  for (const folder of (process.env.PATH ?? '').split(path.delimiter)) {
    for (const name of BROWSERS) {
      const file = path.join(folder, name);
      if (existsSync(file)) return file;
    }
  }
  return undefined;
}

/** Playwright's own download, where an earlier run put it. */
function downloadedBrowser() {
  const folder = process.env.PLAYWRIGHT_BROWSERS_PATH ?? path.join(os.homedir(), '.cache', 'ms-playwright');
  if (!existsSync(folder)) return undefined;
  return readdirSync(folder)
    .filter((name) => /^chromium-\d+$/.test(name))
    .flatMap((name) => ['chrome-linux', 'chrome-linux64'].map((sub) => path.join(folder, name, sub, 'chrome')))
    .find((file) => existsSync(file));
}

/** The address of a Chromium: the setting CHROMIUM, the PATH, the system's packages, then Playwright's download. */
export async function ensureBrowser() {
  const found = process.env.CHROMIUM || browserOnPath() || downloadedBrowser();
  if (found) return found;
  if (process.getuid?.() === 0 && spawnSync('apt-get', ['--version']).status === 0) {
    console.log("Installing Chromium with the system's package manager");
    // Some systems have only the second.
    const install = (name) => `DEBIAN_FRONTEND=noninteractive apt-get install -y -qq ${name} >/dev/null`;
    await run('sh', ['-c', `apt-get update -qq && ${install('chromium-headless-shell')} || ${install('chromium')}`]);
    const installed = browserOnPath();
    if (installed) return installed;
  }
  console.log("Downloading Playwright's Chromium");
  await run(bin('playwright'), ['install', 'chromium']);
  const downloaded = downloadedBrowser();
  if (downloaded) return downloaded;
  console.error('No browser: install Chromium, or name one in the setting CHROMIUM.');
  process.exit(1);
}
