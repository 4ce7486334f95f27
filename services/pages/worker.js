// Sends every request for one of the app's hosts to the server of this page, which plays them all.

const HOST = /(^|\.)vyk\.example$/;

self.addEventListener('install', () => self.skipWaiting());
self.addEventListener('activate', (event) => event.waitUntil(self.clients.claim()));
// A page that was loaded past the worker (a hard reload) asks to be taken over.
self.addEventListener('message', (event) => event.waitUntil(self.clients.claim()));

self.addEventListener('fetch', (event) => {
  const url = new URL(event.request.url);
  if (url.protocol === 'https:' && HOST.test(url.hostname)) event.respondWith(pass(event.request, url));
});

async function pass(request, url) {
  const headers = new Headers(request.headers);
  headers.set('x-through-worker', '1');
  const answer = await fetch(`/~${url.host}${url.pathname}${url.search}`, {
    method: request.method,
    headers,
    body: request.method === 'GET' || request.method === 'HEAD' ? undefined : await request.arrayBuffer(),
    credentials: request.credentials === 'include' ? 'same-origin' : 'omit',
    cache: request.cache === 'only-if-cached' ? 'default' : request.cache,
    signal: request.signal,
  });
  const target = answer.headers.get('x-redirect');
  if (target) return Response.redirect(target, 302);
  // A new answer carries no address of its own, so the page sees the one that it asked for.
  return new Response(answer.body, answer);
}
