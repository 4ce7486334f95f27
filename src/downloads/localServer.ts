/*
 * Keeps one local file server running over the downloads folder and publishes its address in the
 * download store. A restart withdraws the address, stops the old server, or one left from an
 * earlier start of the app's logic, and then creates and starts the next. Trouble in stopping is
 * reported but doesn't hold up the new server; trouble in starting leaves no server and no
 * address. Restarts don't overlap, because a flag shared by all calls turns away those that come
 * meanwhile.
 */
import { useDownloadStore } from '@/account/stores/downloads';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { toError } from '@/core/toError';
import { TIMED_OUT, withTimeout } from '@/core/withTimeout';
import { logWithColor } from '@/data/database/log';
import { fileServers } from '@/platform/fileServer';
import type { FileServer } from '@/platform/fileServer/types';
import { STATIC_SERVER_PATH } from './files';

const STOP_LIMIT_MS = 5_000;

export interface LocalServer {
  /** A device may silence a server in the background, so each return to the app brings a new one. */
  restart(): Promise<void>;
}

/** Serves kept streams to the player. */
export function createLocalServer(setInternalServerUrl: (url: string | null) => void): LocalServer {
  // Undefined at first and after a failed start; the next restart then asks the platform whether
  // some server still runs.
  let server: FileServer | undefined;
  let isBusy = false;

  async function replaceServer(): Promise<void> {
    if (server) {
      // Withdrawn before the stop, which may take seconds, so that nobody is given the address of
      // a server that is going away.
      setInternalServerUrl(null);
      // This doesn't reject: failures and timeouts end inside `stopServer`, so the replacement
      // goes on.
      await stopServer(server);
      server = undefined;
    } else {
      await stopOrphan();
    }
    // Kept before it is started: if the start yields no address, the next restart still has this
    // server to stop.
    server = fileServers.create(STATIC_SERVER_PATH);
    const origin = await server.start();
    if (!origin) return;
    setInternalServerUrl(`${origin}/`);
    logWithColor('[InternalServer] started successfully', 'green');
  }

  return {
    async restart() {
      // A call that comes during a restart ends at once; it doesn't wait for the restart under
      // way.
      if (isBusy) return;
      isBusy = true;
      try {
        await replaceServer();
      } catch (error) {
        console.error('[InternalServer] Failed to start static server', error);
        report('start', error);
        server = undefined;
        setInternalServerUrl(null);
      } finally {
        isBusy = false;
      }
    },
  };
}

const localServer = createLocalServer((url) => useDownloadStore.getState().setInternalServerUrl(url));
/**
 * The method relies on its closure and not on `this`, so it can be handed on by itself.
 */
export const restartLocalServer = localServer.restart;

async function stopServer(running: FileServer): Promise<void> {
  try {
    await inTime(running.stop());
  } catch (error) {
    console.error('[InternalServer] Error stopping server:', error);
    report('restartStop', error);
  }
}

/** The app's logic was started anew in the same process, and the server of the last start still runs. */
async function stopOrphan(): Promise<void> {
  const id = await fileServers.findRunning();
  // Compared with undefined, so that an id of 0 would count as a running server.
  if (id === undefined) return;
  console.warn(`[InternalServer] Orphaned native server detected: ${id}`);
  try {
    await inTime(fileServers.stopRunning(id, STATIC_SERVER_PATH));
  } catch (error) {
    console.error('[InternalServer] Failed to cleanup orphaned server:', error);
    report('cleanupOrphan', error);
  }
}

async function inTime(stopped: Promise<void>): Promise<void> {
  try {
    // `withTimeout` reports a timeout as a value, which is turned into an error here so that
    // callers treat slow and failed stops alike.
    if ((await withTimeout(stopped, STOP_LIMIT_MS)) === TIMED_OUT) throw new Error('Server stop timeout');
  } catch (error) {
    console.error('[InternalServer] Stop timeout or error:', error);
    // Passed on so that the caller can report it under the step it belongs to.
    throw error;
  }
}

function report(step: string, error: unknown): void {
  const context = { component: 'InternalServer', step };
  ErrorTracker.logError(toError(error), context);
}
