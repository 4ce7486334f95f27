import { spawn } from 'node:child_process';
import { once } from 'node:events';
import path from 'node:path';

const ROOT = path.resolve(__dirname, '..');

export interface RunningServer {
  readonly address: string;
  close(): Promise<void>;
}

/** The app and all its services, at a free port. */
export async function startServer(...options: readonly string[]): Promise<RunningServer> {
  const child = spawn(process.execPath, ['scripts/start.mjs', ...options], {
    cwd: ROOT,
    env: { ...process.env, PORT: '0' },
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  const address = await new Promise<string>((resolve, reject) => {
    child.stdout.on('data', (data) => {
      const [, ready] = /^ready (\S+)\/$/m.exec(String(data)) ?? [];
      if (ready) resolve(ready);
    });
    child.once('exit', (code) => reject(new Error(`the server ended with ${code}`)));
  });
  return {
    address,
    async close() {
      const ended = once(child, 'exit');
      child.kill();
      await ended;
    },
  };
}
