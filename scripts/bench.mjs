// Measures the app in a real browser and prints one table; `npm run bench -- name` measures only what has that name.
import { bin, ensureBrowser, ensureDependencies, run } from './prepare.mjs';

await ensureDependencies();
const CHROMIUM = await ensureBrowser();
process.exit(
  await run(bin('tsx'), ['bench/frame/main.ts', ...process.argv.slice(2)], { env: { ...process.env, CHROMIUM } }),
);
