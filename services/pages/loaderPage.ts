import { readFile } from 'node:fs/promises';
import path from 'node:path';

const LOADER = new URL('./loader.js', import.meta.url);
const SCRIPT = /<script src="([^"]+)" defer><\/script>/g;

export const exportedPage = (appFolder: string): Promise<string> =>
  readFile(path.join(appFolder, 'index.html'), 'utf8');

/** The bundler's page, with the loader in place of the app's scripts. It is part of the page: each start waits for it. */
export async function loaderPage(exported: string): Promise<string> {
  const loader = await readFile(LOADER, 'utf8');
  const scripts = [...exported.matchAll(SCRIPT)].map(([, src = '']) => src);
  const preload = scripts.map((src) => `<link rel="preload" as="script" href="${src}">`).join('');
  const list = JSON.stringify(scripts).replaceAll('"', '&quot;');
  return exported
    .replace(SCRIPT, '')
    .replace('</head>', `${preload}</head>`)
    .replace('</body>', () => `<script data-scripts="${list}">${loader}</script></body>`);
}
