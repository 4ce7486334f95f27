/** How long the questions take that the app asks its database, in Node and in a real browser. */
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { chromium } from '@playwright/test';
import { type BuildOptions, build } from 'esbuild';
import { loadShippedTables } from '../services/catalogue';
import { databaseOf } from '../services/catalogue/shippedDatabase';

type Figures = Readonly<Record<string, number>>;

const ROOT = path.resolve(import.meta.dirname, '..');
const WORK = path.join(ROOT, 'bench', 'queryWork.ts');

async function bundle(entry: string, side: 'node' | 'web', options: BuildOptions): Promise<string> {
  const endings = side === 'node' ? ['.node.ts', '.web.ts', '.web.tsx'] : ['.web.ts', '.web.tsx'];
  const { outputFiles } = await build({
    entryPoints: [entry],
    bundle: true,
    write: false,
    jsx: 'automatic',
    alias: { 'react-native': 'react-native-web' },
    resolveExtensions: [...endings, '.tsx', '.ts', '.mjs', '.js', '.json'],
    loader: { '.js': 'jsx', '.wasm': 'dataurl', '.png': 'dataurl' },
    external: ['*.db'],
    logLevel: 'error',
    ...options,
    define: { __DEV__: 'false', 'process.env.NODE_ENV': '"production"', ...options.define },
  });
  return outputFiles?.[0]?.text ?? '';
}

async function inNode(file: Uint8Array): Promise<Figures> {
  const folder = path.join(ROOT, 'dist', 'bench');
  await mkdir(folder, { recursive: true });
  const module = path.join(folder, 'queryWork.mjs');
  await writeFile(module, await bundle(WORK, 'node', { platform: 'node', format: 'esm', packages: 'external' }));
  const { measureQueries } = await import(pathToFileURL(module).href);
  return measureQueries(file);
}

async function inBrowser(file: Uint8Array, executablePath: string | undefined): Promise<Figures> {
  const define = { 'import.meta.url': 'self.location.href', global: 'self', 'process.env': '{}' };
  const worker = path.join(ROOT, 'src/platform/sqlite/worker.ts');
  const answers: Readonly<Record<string, [type: string, body: string | Uint8Array]>> = {
    '/': ['text/html', '<!doctype html><script src="/page.js"></script>'],
    '/page.js': ['text/javascript', await bundle(WORK, 'web', { define })],
    '/worker': ['text/javascript', await bundle(worker, 'web', { define })],
    '/file': ['application/octet-stream', file],
  };
  const server = createServer((request, response) => {
    const [type, body] = answers[request.url ?? ''] ?? ['text/plain', ''];
    response.writeHead(200, { 'content-type': type }).end(body);
  });
  await new Promise<void>((resolve) => server.listen(0, resolve));
  const { port } = server.address() as AddressInfo;
  // A private window keeps its files in memory, in a way that is over ten times slower.
  const profile = await mkdtemp(path.join(tmpdir(), 'bench-'));
  const context = await chromium.launchPersistentContext(profile, { executablePath });
  try {
    const page = await context.newPage();
    await page.goto(`http://localhost:${port}/`);
    return await page.evaluate(async () => {
      const bytes = new Uint8Array(await (await fetch('/file')).arrayBuffer());
      return (window as unknown as { measureQueries(file: Uint8Array): Promise<Figures> }).measureQueries(bytes);
    });
  } finally {
    await context.close();
    server.close();
    await rm(profile, { recursive: true, force: true });
  }
}

/** Medians in milliseconds, by side and question, on a catalogue of `talks`. `executablePath` is the browser. */
export async function benchQueries(executablePath?: string, talks = 7000): Promise<Record<string, Figures>> {
  const file = await databaseOf(loadShippedTables({ talks }));
  return { node: await inNode(file), browser: await inBrowser(file, executablePath) };
}
