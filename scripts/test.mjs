// All tests: those in Node, then the journeys in a real browser against one shared build.
// `--node` runs only the first kind, `--browser` only the second; other arguments go to the runner.
import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import path from 'node:path';
import { build } from './build.mjs';
import { bin, ensureBrowser, ensureDependencies, ROOT, run } from './prepare.mjs';

const rest = process.argv.slice(2).filter((argument) => argument !== '--node' && argument !== '--browser');
const only = (kind) => process.argv.includes(kind);
const results = path.join(ROOT, 'test-results');
const totals = { passed: 0, failed: 0, skipped: 0 };

await ensureDependencies();
rmSync(results, { recursive: true, force: true });
mkdirSync(results, { recursive: true });
let code = 0;

if (!only('--browser')) {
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

if (!only('--node')) {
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
