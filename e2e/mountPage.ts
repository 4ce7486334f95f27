import type { Page } from '@playwright/test';
import { bundle } from './bundle';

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
  await mountFile(page, `e2e/pages/${name}.tsx`, server);
}

export async function mountFile(page: Page, file: string, server?: string): Promise<void> {
  const origin = server ?? 'http://localhost';
  const serve = (address: string, contentType: string, body: () => string | Promise<string>) =>
    page.context().route(`${origin}/${address}`, async (route) => route.fulfill({ contentType, body: await body() }));
  const script = await bundle(file);
  const load = server
    ? `<script src="/loader.js" data-scripts='["/mounted.js"]'></script>`
    : '<script src="/mounted.js"></script>';
  await serve('mounted.js', 'text/javascript', () => script);
  await serve('mounted', 'text/html', () => html(load));
  // The database's worker, bundled when a page starts it.
  await serve('worker', 'text/javascript', () => bundle('src/platform/sqlite/worker.ts'));
  await serve('pictureWorker', 'text/javascript', () => bundle('src/platform/picture/pictureWorker.ts'));
  await page.goto(`${origin}/mounted`);
}
