import { readFile } from 'node:fs/promises';
import path from 'node:path';
import { ROOT } from '../e2e/bundle';
import type { Bench, Figures } from './frame/figures';

const LARGEST = 8;

/** Each module of the finished code ends with its number and the numbers of those that it needs. */
const MODULE = /^__d\(.*?,(\d+),\[[\d,null]*\]\);$/gms;

/** A package by its name, our own files by their room. */
function partOf(file: string): string {
  const [top, first = '', second = ''] = file.replace(/^.*node_modules\//, 'node_modules/').split('/');
  if (top !== 'node_modules') return file.startsWith('src/i18n/catalogues/') ? 'texts' : `${top}/${first}`;
  return first.startsWith('@') ? `${first}/${second}` : first;
}

/** The code that a start loads, and what most of it is. */
export async function bundle(bench: Bench): Promise<Figures> {
  await bench.server(); // builds the app
  const read = (file: string) => readFile(path.join(ROOT, 'dist', file), 'utf8');
  const names: Readonly<Record<string, string>> = JSON.parse(await read('web.modules.json'));
  const scripts = [...(await read('web/index.html')).matchAll(/<script src="([^"]+)"/g)];
  const code = (await Promise.all(scripts.map(([, src]) => read(`web${src}`)))).join('\n');
  const sizes = new Map<string, number>();
  for (const [text, id = ''] of code.matchAll(MODULE)) {
    const part = partOf(names[id] ?? 'unknown');
    sizes.set(part, (sizes.get(part) ?? 0) + text.length);
  }
  const largest = [...sizes].sort(([, a], [, b]) => b - a).slice(0, LARGEST);
  const inKb = (size: number) => ({ ms: size / 1000, isCount: true });
  return {
    'code of a start, kB': inKb(code.length),
    ...Object.fromEntries(largest.map(([part, size]) => [`  ${part}`, inKb(size)])),
  };
}
