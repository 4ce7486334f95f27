// The app as it is being written: each saved file shows in the open page at once. Services as in `npm start`.
import { spawn } from 'node:child_process';
import path from 'node:path';
import { bin, ensureDependencies, ROOT } from './prepare.mjs';

const BUNDLER_PORT = Number(process.env.BUNDLER_PORT ?? 8081);

await ensureDependencies();
const { CI: _, ...environment } = process.env; // in CI the bundler would not watch the files
const bundler = spawn(bin('expo'), ['start', '--port', String(BUNDLER_PORT)], {
  cwd: ROOT,
  // Without the last one Expo would rewrite our tsconfig.json.
  env: { ...environment, EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1', EXPO_NO_TYPESCRIPT_SETUP: '1' },
  stdio: ['ignore', 'inherit', 'inherit'],
});
bundler.once('exit', (code) => process.exit(code ?? 1));
process.once('exit', () => bundler.kill());
for (const signal of ['SIGTERM', 'SIGINT']) process.once(signal, () => process.exit(0));

const isUp = () =>
  fetch(`http://localhost:${BUNDLER_PORT}/status`).then(
    ({ ok }) => ok,
    () => false,
  );
while (!(await isUp())) await new Promise((resolve) => setTimeout(resolve, 200));

const { tsImport } = await import('tsx/esm/api');
const { startServer } = await tsImport('../services/server.ts', import.meta.url);
const { port } = await startServer({
  port: Number(process.env.PORT ?? 8080),
  appFolder: path.join(ROOT, 'dist', 'web'),
  bundlerPort: BUNDLER_PORT,
});
console.log(`ready http://localhost:${port}/`);
