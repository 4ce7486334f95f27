import { readFile } from 'node:fs/promises';
import path from 'node:path';

const SCRIPT = /<script src="([^"]+)" defer><\/script>/g;

/** The exported page, with the loader in place of the app's scripts. */
export async function loaderPage(appFolder: string): Promise<string> {
  const exported = await readFile(path.join(appFolder, 'index.html'), 'utf8');
  const scripts = [...exported.matchAll(SCRIPT)].map(([, src = '']) => src);
  const preload = scripts.map((src) => `<link rel="preload" as="script" href="${src}">`).join('');
  const list = JSON.stringify(scripts).replaceAll('"', '&quot;');
  return exported
    .replace(SCRIPT, '')
    .replace('</head>', `${preload}</head>`)
    .replace('</body>', `<script src="/loader.js" data-scripts="${list}"></script></body>`);
}
