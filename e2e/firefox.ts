import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync } from 'node:fs';
import { mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { connect, type Socket } from 'node:net';
import os from 'node:os';
import path from 'node:path';
import { expect } from '@playwright/test';

const FIREFOX = process.env.FIREFOX || '/usr/bin/firefox-esr';
export const hasFirefox = existsSync(FIREFOX);

/** Each is its length, a colon and JSON. */
async function* readMessages(socket: Socket): AsyncGenerator<readonly unknown[]> {
  let bytes = Buffer.alloc(0);
  for await (const chunk of socket) {
    bytes = Buffer.concat([bytes, chunk]);
    const start = bytes.indexOf(':') + 1;
    const end = start + Number(bytes.subarray(0, start - 1));
    if (start === 0 || bytes.length < end) continue;
    yield JSON.parse(bytes.toString('utf8', start, end));
    bytes = bytes.subarray(end);
  }
}

/** The system's own, by the protocol that it brings along: Playwright drives only a Firefox made for it. */
export async function openFirefox() {
  const profile = await mkdtemp(path.join(os.tmpdir(), 'vyk-firefox-'));
  await writeFile(path.join(profile, 'user.js'), 'user_pref("marionette.port", 0);'); // any that is free
  const options = ['--headless', '--marionette', '--remote-allow-system-access', '--profile', profile];
  const browser = spawn(FIREFOX, options, { stdio: 'ignore' });
  const port = () => readFile(path.join(profile, 'MarionetteActivePort'), 'utf8').then(Number, () => 0);
  await expect.poll(port).toBeGreaterThan(0);
  const socket = connect(await port(), '127.0.0.1');
  const messages = readMessages(socket);
  await messages.next(); // a greeting

  async function ask(command: string, parameters: object = {}) {
    const text = JSON.stringify([0, 0, command, parameters]);
    socket.write(`${Buffer.byteLength(text)}:${text}`);
    const [, , error, result] = (await messages.next()).value ?? [];
    if (error) throw new Error(`${command}: ${JSON.stringify(error)}`);
    return result as { readonly value: unknown };
  }
  /** In the browser's window, around the page: what is done there is what a person's hand does. */
  async function inWindow(script: string, ...args: readonly unknown[]) {
    await ask('Marionette:SetContext', { value: 'chrome' });
    await ask('WebDriver:ExecuteScript', { script, args });
    await ask('Marionette:SetContext', { value: 'content' });
  }
  await ask('WebDriver:NewSession');
  return {
    open: (url: string) => ask('WebDriver:Navigate', { url }),
    evaluate: async <Result>(task: () => Result) =>
      (await ask('WebDriver:ExecuteScript', { script: `return (${task})()` })).value as Awaited<Result>,
    press: (button: 'Back' | 'Reload') => inWindow(`document.getElementById('Browser:${button}').doCommand()`),
    /** A finger that moves down by `distance`, or taps. */
    touch: (x: number, y: number, distance = 0) =>
      inWindow(
        `const [x, y, distance] = arguments;
        const page = gBrowser.selectedBrowser.getBoundingClientRect();
        const send = (state, part) => windowUtils.sendNativeTouchPoint(0, state,
          (mozInnerScreenX + page.x + x) * devicePixelRatio,
          (mozInnerScreenY + page.y + y + distance * part) * devicePixelRatio, 1, 90);
        return (async () => {
          for (let part = 0; part <= 1; part += 1 / 8) {
            send(2, part);
            await new Promise((resolve) => setTimeout(resolve, 16));
          }
          send(4, 1);
        })();`,
        x,
        y,
        distance,
      ),
    async close() {
      const ended = once(browser, 'exit');
      browser.kill();
      await ended;
      await rm(profile, { recursive: true, force: true, maxRetries: 3 });
    },
  };
}
