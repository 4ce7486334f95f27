// Format, lint and types, once for the browser and once for the phone.
import { bin, ensureDependencies, run } from './prepare.mjs';

await ensureDependencies();
const codes = await Promise.all([
  run(bin('biome'), ['check', '--error-on-warnings', '.']),
  run(bin('tsc'), ['-p', 'tsconfig.json']),
  run(bin('tsc'), ['-p', 'tsconfig.native.json']),
]);
process.exit(Math.max(...codes));
