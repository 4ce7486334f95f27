// Installs, builds and serves the app with all the services it talks to. `--no-build` serves the last build.
import { existsSync } from 'node:fs';
import path from 'node:path';
import { build } from './build.mjs';
import { ensureDependencies, ROOT } from './prepare.mjs';

await ensureDependencies();
const appFolder = path.join(ROOT, 'dist', 'web');
if (!process.argv.includes('--no-build') || !existsSync(path.join(appFolder, 'index.html'))) {
  const code = await build('web');
  if (code !== 0) process.exit(code);
}

const { tsImport } = await import('tsx/esm/api');
const { startServer } = await tsImport('../services/server.ts', import.meta.url);
for (const signal of ['SIGTERM', 'SIGINT']) process.once(signal, () => process.exit(0));
const { port } = await startServer({ port: Number(process.env.PORT ?? 8080), appFolder });
console.log(`ready http://localhost:${port}/`);
