// Bundles the app: `build.mjs web` into dist/web, `build.mjs android` (with Hermes bytecode) into dist/android.
// The setting EXPO_PUBLIC_CHANNEL says for whom: "production", "staging", "test" or "development". What goes on a phone
// is for production unless told otherwise; the browser shows the app to developers.
import path from 'node:path';
import { bin, ensureDependencies, ROOT, run } from './prepare.mjs';

/** What the bundler says each time: the steps, every file that it writes, and that `src/app` could hold a router. */
const EXPECTED = [
  /^$/,
  /^Using src\/app as the root/,
  /^Starting Metro/,
  /^› /,
  / \([^()]*\d ?[kKM]?B\)$/,
  /^Exported: /,
];

export async function build(platform) {
  await ensureDependencies();
  console.log(`Building the app into dist/${platform}`);
  return run(bin('expo'), ['export', '-p', platform, '--output-dir', `dist/${platform}`], {
    expected: EXPECTED,
    env: {
      ...process.env,
      EXPO_PUBLIC_CHANNEL: process.env.EXPO_PUBLIC_CHANNEL ?? (platform === 'android' ? 'production' : 'development'),
      MODULE_NAMES: path.join(ROOT, 'dist', `${platform}.modules.json`),
      EXPO_NO_TELEMETRY: '1',
      EXPO_OFFLINE: '1',
    },
  });
}

if (process.argv[1] === import.meta.filename) process.exit(await build(process.argv[2] ?? 'web'));
