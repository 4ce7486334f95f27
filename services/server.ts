/*
 * Runs one HTTP server for the app, the page around it and the services it talks to. Each request
 * passes through `handle`, where the first path test that fits decides who answers; a bundler or
 * the exported folder gets what is left over. The state behind the services sits in a single
 * variable, which the callbacks given to `createControl` can read and replace while the server
 * keeps running. Upgrades are hooked in before listening starts, and the returned port is the one
 * really bound.
 */
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { fileURLToPath } from 'node:url';
import { loadCatalogue } from './catalogue';
import { createControl } from './control';
import { createBundlerProxy } from './http/bundler';
import { readRequest } from './http/readRequest';
import { send } from './http/send';
import { text } from './http/service';
import { handsetPage } from './pages/handsetPage';
import { exportedPage, loaderPage } from './pages/loaderPage';
import { sendFile } from './pages/staticFile';
import { playService } from './playServices';
import { createWorld } from './world/world';

export interface ServerOptions {
  /** 0 takes any free one; a taken one gives way to the next. */
  readonly port: number;
  /** The exported app. */
  readonly appFolder: string;
  /** Where a bundler runs that serves the app as it is being written; the exported app is not used then. */
  readonly bundlerPort?: number;
}

export interface RunningServer {
  readonly port: number;
  close(): Promise<void>;
}

const PAGES = fileURLToPath(new URL('./pages/', import.meta.url));

/** The app, the page with the phone around it, and every service that the app talks to. */
export async function startServer({ port, appFolder, bundlerPort }: ServerOptions): Promise<RunningServer> {
  // The setting TALKS gives a large catalogue, for measuring.
  const catalogue = loadCatalogue({ talks: Number(process.env.TALKS) || undefined });
  const bundler = bundlerPort === undefined ? undefined : createBundlerProxy(bundlerPort);
  let world = createWorld(catalogue);
  // The world is handed over as a getter since the second callback assigns a new one; a captured
  // value would go on showing the old state. The catalogue is loaded once and used for each new
  // world.
  const control = createControl(
    () => world,
    () => {
      world = createWorld(catalogue);
    },
  );

  async function handle(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const url = new URL(request.url ?? '/', 'http://localhost');
    const { pathname } = url;
    // Has to come before the `/~` test, which fits this path too.
    if (pathname === '/~cookies') return send(request, response, { headers: { 'clear-site-data': '"cookies"' } });
    if (pathname.startsWith('/~')) return playService(request, response, url, world, control);
    if (pathname.startsWith('/__control/')) {
      return send(request, response, control.answer(await readRequest(request, '', pathname, url.searchParams)));
    }
    if (pathname === '/app' || pathname.startsWith('/app/')) {
      return sendPage(request, response, await loaderPage(await (bundler?.page() ?? exportedPage(appFolder))));
    }
    if (pathname === '/') return sendPage(request, response, await handsetPage());
    // Files of the page win over files of the same path from the bundler or the app folder.
    if (await sendFile(request, response, PAGES, pathname)) return;
    if (bundler) return bundler.pass(request, response);
    if (!(await sendFile(request, response, appFolder, pathname)))
      await send(request, response, text('text/plain', 'Not found', { status: 404 }));
  }

  const server = createServer((request, response) => {
    handle(request, response).catch((error) => {
      // Once the headers are out the status can't change and a second `writeHead` would throw, so
      // the error text just ends what was already begun.
      if (!response.headersSent) response.writeHead(500, { 'content-type': 'text/plain' });
      response.end(String(error?.stack ?? error));
    });
  });
  bundler?.passUpgrades(server);
  const taken = await listen(server, port);
  return {
    port: taken,
    close: () =>
      new Promise((resolve) => {
        server.close(() => resolve());
        // `close` waits for open connections, which could hold it up for long, so they are cut.
        server.closeAllConnections();
      }),
  };
}

const sendPage = (request: IncomingMessage, response: ServerResponse, page: string) =>
  send(request, response, text('text/html', page, { headers: { 'cache-control': 'no-cache' } }));

function listen(server: Server, port: number): Promise<number> {
  return new Promise((resolve, reject) => {
    server.once('error', (error: NodeJS.ErrnoException) => {
      // With 8080 and 8081 taken, this ends at 8082. After 65535 there is no port left to try, and
      // other errors reject at once.
      if (error.code === 'EADDRINUSE' && port > 0 && port < 65_535) listen(server, port + 1).then(resolve, reject);
      else reject(error);
    });
    server.listen(port, () => {
      server.removeAllListeners('error');
      resolve((server.address() as AddressInfo).port);
    });
  });
}
