import path from 'node:path';
import type { Page } from '@playwright/test';
import { build } from 'esbuild';

const ROOT = path.resolve(__dirname, '..');
const ENDINGS = ['.tsx', '.ts', '.mjs', '.js'];

const html = (script: string) => `<!doctype html>
<meta name="viewport" content="width=device-width, initial-scale=1">
<style>html, body, #root { height: 100%; margin: 0 } #root { display: flex }</style>
<div id="root"></div>${script}`;

/**
 * Opens one of `e2e/pages` alone, without the app around it: for parts that a journey through the app reaches only
 * in one state, or that no screen shows yet. With the address of a running server it can call all services as the
 * app does; without one it stands alone.
 */
export async function mountPage(page: Page, name: string, server?: string): Promise<void> {
  const { outputFiles } = await build({
    entryPoints: [path.join(ROOT, 'e2e', 'pages', `${name}.tsx`)],
    bundle: true,
    write: false,
    jsx: 'automatic',
    loader: { '.js': 'jsx', '.png': 'dataurl' },
    alias: { 'react-native': 'react-native-web' },
    resolveExtensions: [...ENDINGS.map((ending) => `.web${ending}`), ...ENDINGS, '.json'],
    define: { 'process.env.NODE_ENV': '"production"', __DEV__: 'false', 'process.env': '{}', global: 'window' },
    logLevel: 'error',
  });
  const origin = server ?? 'http://localhost';
  const load = server
    ? `<script src="/loader.js" data-scripts='["/mounted.js"]'></script>`
    : '<script src="/mounted.js"></script>';
  const body = outputFiles[0]?.text;
  await page.route(`${origin}/mounted.js`, (route) => route.fulfill({ contentType: 'text/javascript', body }));
  await page.route(`${origin}/mounted`, (route) => route.fulfill({ contentType: 'text/html', body: html(load) }));
  await page.goto(`${origin}/mounted`);
}
