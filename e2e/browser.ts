import { existsSync } from 'node:fs';

const INSTALLED = ['/usr/bin/chromium-headless-shell', '/usr/bin/chromium'];

/** Where the browser is; without an answer Playwright looks for its own. */
export const browserPath = (): string | undefined => process.env.CHROMIUM || INSTALLED.find((file) => existsSync(file));
