import { constants, createReadStream } from 'node:fs';
import { readFile, rename, stat, writeFile } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import path from 'node:path';
import { promisify } from 'node:util';
import { brotliCompress, constants as zlib } from 'node:zlib';

const TYPES: Readonly<Record<string, string>> = {
  '.css': 'text/css; charset=utf-8',
  '.db': 'application/octet-stream',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf',
  '.wasm': 'application/wasm',
  '.woff2': 'font/woff2',
};

const WORTH_PACKING = new Set(['.css', '.js', '.json', '.svg', '.ttf', '.wasm']);
const PACK_FROM = 20_000;

/** Names with a hash never change their content. */
const HASHED = /[.-][0-9a-f]{32}\./;

/** Serves a file below a folder; false when there is none. */
export async function sendFile(
  request: IncomingMessage,
  response: ServerResponse,
  folder: string,
  name: string,
): Promise<boolean> {
  const file = path.join(folder, path.normalize(`/${decode(name)}`));
  const found = await stat(file).catch(() => undefined);
  if (!found?.isFile()) return false;

  const ending = path.extname(file);
  response.setHeader('content-type', TYPES[ending] ?? 'application/octet-stream');
  response.setHeader('cache-control', HASHED.test(file) ? 'public, max-age=31536000, immutable' : 'no-cache');

  let source = file;
  if (found.size > PACK_FROM && WORTH_PACKING.has(ending)) {
    response.setHeader('vary', 'accept-encoding');
    if (/\bbr\b/.test(String(request.headers['accept-encoding']))) {
      const packed = await packedCopy(file, found.mtimeMs);
      if (packed) {
        source = packed;
        response.setHeader('content-encoding', 'br');
      }
    }
  }
  response.setHeader('content-length', (await stat(source)).size);
  response.writeHead(200);
  if (request.method === 'HEAD') response.end();
  else createReadStream(source, { flags: 'r', mode: constants.R_OK }).pipe(response);
  return true;
}

function decode(name: string): string {
  try {
    return decodeURIComponent(name);
  } catch {
    return name;
  }
}

const packing = new Set<string>();

/** The packed copy beside a file. The first request starts making it and takes the plain file meanwhile. */
async function packedCopy(file: string, changedAt: number): Promise<string | undefined> {
  const packed = `${file}.br`;
  const copy = await stat(packed).catch(() => undefined);
  if (copy && copy.mtimeMs >= changedAt) return packed;
  if (!packing.has(packed)) {
    packing.add(packed);
    pack(file, packed)
      .catch(() => {}) // A folder that cannot be written to: the plain file does too.
      .finally(() => packing.delete(packed));
  }
  return undefined;
}

async function pack(file: string, packed: string): Promise<void> {
  const params = { [zlib.BROTLI_PARAM_QUALITY]: 6 };
  const data = await promisify(brotliCompress)(await readFile(file), { params });
  const unfinished = `${packed}.${process.pid}`;
  await writeFile(unfinished, data);
  await rename(unfinished, packed);
}
