// `npm run text -- settings.offline "Only on Wi-Fi"` adds this English text, and an empty one to each other language: it
// shows the English text until somebody translates it.
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import type { Catalogue } from './types';

/** What nobody would see in an editor, but for the space. */
const INVISIBLE = /[\u2011]|(?! )[\p{Cf}\p{Zs}]/gu;

export const format = (catalogue: Catalogue): string =>
  `${JSON.stringify(catalogue, null, 2)}\n`.replace(
    INVISIBLE,
    (character) => `\\u${character.charCodeAt(0).toString(16).padStart(4, '0')}`,
  );

/** The catalogue with one more text at the end of its group. */
export function withText(catalogue: Catalogue, key: string, text: string): Catalogue {
  const [name = '', ...rest] = key.split('.');
  const node = catalogue[name];
  if (rest.length === 0) {
    if (node !== undefined) throw new Error(`There is a text or a group of this name: ${key}`);
    return { ...catalogue, [name]: text };
  }
  if (typeof node === 'string') throw new Error(`"${name}" is a text, so nothing fits below it`);
  return { ...catalogue, [name]: withText(node ?? {}, rest.join('.'), text) };
}

function addText(key: string, english: string): void {
  const files = readdirSync(import.meta.dirname).filter((name) => name.endsWith('.json'));
  const changed = files.map((name) => {
    const file = path.join(import.meta.dirname, name);
    const catalogue: Catalogue = JSON.parse(readFileSync(file, 'utf8'));
    return { file, text: format(withText(catalogue, key, name === 'en.json' ? english : '')) };
  });
  for (const { file, text } of changed) writeFileSync(file, text);
  console.log(`"${key}" is in ${files.length} languages`);
}

if (process.argv[1] === import.meta.filename) {
  const [key, english] = process.argv.slice(2);
  if (!key || !english) throw new Error('npm run text -- <key> "<English text>"');
  addText(key, english);
}
