// All tests: those in Node, the Android package in a world of its own, then the journeys in a real browser against one
// shared build. `--node`, `--android` and `--browser` run only their kind; other arguments go to the runner.
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import path from 'node:path';
import { build } from './build.mjs';
import { bin, ensureBrowser, ensureDependencies, ROOT, run } from './prepare.mjs';

const KINDS = ['--node', '--android', '--browser'];
const rest = process.argv.slice(2).filter((argument) => !KINDS.includes(argument));
const chosen = KINDS.filter((kind) => process.argv.includes(kind));
const isWanted = (kind) => chosen.length === 0 || chosen.includes(kind);
const results = path.join(ROOT, 'test-results');
const totals = { passed: 0, failed: 0, skipped: 0 };

await ensureDependencies();
rmSync(results, { recursive: true, force: true });
mkdirSync(results, { recursive: true });
let code = 0;

if (isWanted('--node')) {
  const report = path.join(results, 'node.json');
  code ||= await run(bin('vitest'), [
    'run',
    '--reporter=default',
    '--reporter=json',
    `--outputFile.json=${report}`,
    ...rest,
  ]);
  if (existsSync(report)) {
    const { numPassedTests, numFailedTests, numPendingTests } = JSON.parse(readFileSync(report, 'utf8'));
    totals.passed += numPassedTests;
    totals.failed += numFailedTests;
    totals.skipped += numPendingTests;
  }
}

if (isWanted('--android')) {
  const report = path.join(results, 'android.tap');
  const reporters = ['spec', 'stdout', 'tap', report];
  // One by one: Node 22 and 24 take a folder's name for a file.
  const files = readdirSync(path.join(ROOT, 'e2e', 'android')).filter((name) => name.endsWith('.test.mjs'));
  const androidCode = await run(process.execPath, [
    '--test',
    ...reporters.map((value, at) => `--test-reporter${at % 2 ? '-destination' : ''}=${value}`),
    ...files.map((name) => `e2e/android/${name}`),
  ]);
  code ||= androidCode;
  const tap = existsSync(report) ? readFileSync(report, 'utf8') : '';
  const count = (kind) => Number(new RegExp(`^# ${kind} (\\d+)$`, 'm').exec(tap)?.[1] ?? 0);
  totals.passed += count('pass');
  totals.failed += count('fail') + count('cancelled');
  totals.skipped += count('skipped');
}

if (isWanted('--browser')) {
  const browser = await ensureBrowser();
  const built = await build('web');
  if (built !== 0) process.exit(built);
  // Outside test-results, which Playwright empties when it starts.
  const report = path.join(ROOT, 'dist', 'browser-tests.json');
  rmSync(report, { force: true });
  const browserCode = await run(bin('playwright'), ['test', '--reporter=list,json', ...rest], {
    env: { ...process.env, CHROMIUM: browser, PLAYWRIGHT_JSON_OUTPUT_FILE: report },
  });
  code ||= browserCode;
  if (existsSync(report)) {
    const { expected, unexpected, flaky, skipped } = JSON.parse(readFileSync(report, 'utf8')).stats;
    totals.passed += expected + flaky;
    totals.failed += unexpected;
    totals.skipped += skipped;
  }
}

console.log(`\n${totals.passed} passed, ${totals.failed} failed, ${totals.skipped} skipped`);
process.exit(code);
