// Sends every request for one of the app's hosts to the server of this page, which plays them all. What the app keeps
// on the device is answered from the browser's private file system, also without a network.

const HOST = /(^|\.)vyk\.example$/;
/** Over https the app's own files, over http its file server. */
const DEVICE = '127.0.0.1';
const MEDIA = /^(image|video|audio)\//;
const TYPES = {
  jpg: 'image/jpeg',
  json: 'application/json',
  m3u8: 'application/vnd.apple.mpegurl',
  m4s: 'video/iso.segment',
  mp4: 'video/mp4',
  ts: 'video/mp2t',
  vtt: 'text/vtt',
};

self.addEventListener('install', () => self.skipWaiting());
self.addEventListener('activate', (event) => event.waitUntil(self.clients.claim()));
// A page that was loaded past the worker (a hard reload) asks to be taken over.
self.addEventListener('message', (event) => event.waitUntil(self.clients.claim()));

self.addEventListener('fetch', (event) => {
  const url = new URL(event.request.url);
  if (url.protocol === 'https:' && HOST.test(url.hostname)) {
    event.respondWith(pass(event.request, url, endOf(event.clientId)));
  } else if (url.hostname === DEVICE && url.origin !== self.location.origin) {
    event.respondWith(answerFromDevice(event.request, url).catch(() => Response.error()));
  }
});

/** Ends the requests of each page, by the page's identifier. */
const ends = new Map();

/**
 * Firefox lets a stream go on after its page was left. A few of them would take up all connections to the server, so
 * each new page ends those of pages that are gone.
 */
function endOf(page) {
  const known = ends.get(page);
  if (known) return known.signal;
  const end = new AbortController();
  ends.set(page, end);
  self.clients.matchAll({ type: 'all', includeUncontrolled: true }).then((present) => {
    const isGone = (id) => id !== page && !present.some((client) => client.id === id);
    for (const id of [...ends.keys()].filter(isGone)) {
      ends.get(id).abort();
      ends.delete(id);
    }
  });
  return end.signal;
}

async function pass(request, url, end) {
  const headers = new Headers(request.headers);
  headers.set('x-through-worker', '1');
  const answer = await fetch(`/~${url.host}${url.pathname}${url.search}`, {
    method: request.method,
    headers,
    body: request.method === 'GET' || request.method === 'HEAD' ? undefined : await request.arrayBuffer(),
    credentials: request.credentials === 'include' ? 'same-origin' : 'omit',
    cache: request.cache === 'only-if-cached' ? 'default' : request.cache,
    signal: AbortSignal.any([request.signal, end]),
  });
  const target = answer.headers.get('x-redirect');
  if (target) return Response.redirect(target, 302);
  // The browser hands on its own answer several times as fast, and nobody asks a picture or a film for its address.
  if (MEDIA.test(answer.headers.get('content-type'))) return answer;
  // A new answer carries no address of its own, so the page sees the one that it asked for.
  return new Response(answer.body, answer);
}

async function answerFromDevice(request, url) {
  const address = url.protocol === 'http:' ? await addressOnServer(url) : url.href;
  const file = await fileAt(address).catch(() => undefined);
  if (!file) return new Response('Not found', { status: 404 });
  const headers = {
    'content-type': await typeOf(file),
    'accept-ranges': 'bytes',
    'cache-control': 'no-store',
  };
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(request.headers.get('range') ?? '') ?? [];
  if (from === undefined) return new Response(file, { headers: { ...headers, 'content-length': file.size } });
  const start = Number(from);
  const end = to ? Math.min(file.size, Number(to) + 1) : file.size;
  if (start >= end) return new Response(null, { status: 416, headers: { 'content-range': `bytes */${file.size}` } });
  return new Response(file.slice(start, end), {
    status: 206,
    headers: { ...headers, 'content-length': end - start, 'content-range': `bytes ${start}-${end - 1}/${file.size}` },
  });
}

/** The services draw their pictures, whatever the name says that the app keeps them under. */
async function typeOf(file) {
  const ending = file.name.split('.').at(-1);
  if (ending === 'jpg' && (await file.slice(0, 1).text()) === '<') return 'image/svg+xml';
  return TYPES[ending] ?? 'application/octet-stream';
}

/** The file behind an address of the file server. Only the newest server answers; the app notes which one that is. */
async function addressOnServer(url) {
  const { port, folder } = JSON.parse(await (await fileAt(`https://${DEVICE}/fileServer.json`)).text());
  if (!folder || String(port) !== url.port) throw new Error('nobody listens there');
  return folder + url.pathname;
}

async function fileAt(address) {
  const names = new URL(address).pathname.split('/').filter(Boolean).map(decodeURIComponent);
  const name = names.pop();
  let folder = await navigator.storage.getDirectory();
  for (const each of names) folder = await folder.getDirectoryHandle(each);
  return (await folder.getFileHandle(name)).getFile();
}
