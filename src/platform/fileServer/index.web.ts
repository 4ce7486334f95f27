import { files } from '../files';
import { PRIVATE_FILES } from '../files/privateFolder';
import { passFault } from '../testConsole';
import type { FileServers } from './types';

/**
 * The page's worker plays the server. It reads here which one is there, since the browser ends a worker at will. A new
 * server takes the place of the old one, so none is ever left running.
 */
const RUNNING = `${PRIVATE_FILES}fileServer.json`;
const FIRST_PORT = 50_000;
const LAST_PORT = 60_000;

async function nextPort(): Promise<number> {
  try {
    const { port } = JSON.parse(await files.readText(RUNNING));
    return port >= FIRST_PORT && port < LAST_PORT ? port + 1 : FIRST_PORT;
  } catch {
    return FIRST_PORT;
  }
}

export const fileServers: FileServers = {
  create: (folder) => {
    let port: number | undefined;
    return {
      async start() {
        await passFault('fileServer', 'start');
        port = await nextPort();
        await files.writeText(RUNNING, JSON.stringify({ port, folder }));
        return `http://127.0.0.1:${port}`;
      },
      async stop() {
        await passFault('fileServer', 'stop');
        // Without its folder it answers nothing; the port is kept for the next one to count on.
        if (port) await files.writeText(RUNNING, JSON.stringify({ port }));
      },
    };
  },
  findRunning: async () => undefined,
  stopRunning: async () => {},
};
