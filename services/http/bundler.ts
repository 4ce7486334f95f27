/*
 * Relays traffic to a bundler on a local port. Ordinary requests are piped through Node's HTTP
 * client, while upgrades travel over a plain TCP connection, since bytes then flow both ways. Both
 * routes send the caller's own headers with `host` replaced by the bundler's address.
 */
import { request as httpRequest, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import { connect } from 'node:net';

/** Hands everything that only the running bundler knows over to it: bundles, assets and its news of changes. */
export function createBundlerProxy(port: number) {
  const headersFor = (incoming: IncomingMessage) => ({ ...incoming.headers, host: `localhost:${port}` });
  return {
    page: async (): Promise<string> => (await fetch(`http://localhost:${port}/`)).text(),
    pass(incoming: IncomingMessage, response: ServerResponse): void {
      const { method, url: path } = incoming;
      const outgoing = httpRequest({ port, method, path, headers: headersFor(incoming) }, (answer) => {
        response.writeHead(answer.statusCode ?? 502, answer.headers);
        answer.pipe(response);
      });
      outgoing.once('error', (error) => {
        // Once the bundler's headers have gone out, a second `writeHead` would throw, so a late
        // failure can only end the body.
        if (!response.headersSent) response.writeHead(502, { 'content-type': 'text/plain' });
        response.end(String(error));
      });
      incoming.pipe(outgoing);
    },
    /** The news travel over a web socket. */
    passUpgrades(server: Server): void {
      server.on('upgrade', (incoming, socket, head) => {
        const bundler = connect(port, 'localhost', () => {
          const lines = Object.entries(headersFor(incoming)).map(([name, value]) => `${name}: ${value}`);
          bundler.write(`${incoming.method} ${incoming.url} HTTP/1.1\r\n${lines.join('\r\n')}\r\n\r\n`);
          // Bytes that the client sent right behind its handshake and Node has already read; they
          // must go ahead of the piped ones.
          bundler.write(head);
          bundler.pipe(socket).pipe(bundler);
        });
        bundler.on('error', () => socket.destroy());
        socket.on('error', () => bundler.destroy());
      });
    },
  };
}
