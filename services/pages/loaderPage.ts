import { readFile } from 'node:fs/promises';
import path from 'node:path';

const SCRIPT = /<script src="([^"]+)" defer><\/script>/g;

export const exportedPage = (appFolder: string): Promise<string> =>
  readFile(path.join(appFolder, 'index.html'), 'utf8');

/** The bundler's page, with the loader in place of the app's scripts. */
export function loaderPage(exported: string): string {
  const scripts = [...exported.matchAll(SCRIPT)].map(([, src = '']) => src);
  const preload = scripts.map((src) => `<link rel="preload" as="script" href="${src}">`).join('');
  const list = JSON.stringify(scripts).replaceAll('"', '&quot;');
  return exported
    .replace(SCRIPT, '')
    .replace('</head>', `${preload}</head>`)
    .replace('</body>', `<script src="/loader.js" data-scripts="${list}"></script></body>`);
}
