import path from 'node:path';
import { defineConfig } from 'vitest/config';

// Node stands in for a device here: `index.node.ts` where a facility has one, else the browser side.
const suffixes = ['.node', '.web', ''];

// Newer versions of Node have a storage of their own, and warn whoever looks for the browser's.
const WITHOUT_STORAGE = '--no-experimental-webstorage';

export default defineConfig({
  define: { __DEV__: 'false' },
  resolve: {
    alias: [
      { find: /^@\//, replacement: `${path.resolve(import.meta.dirname, 'src')}/` },
      { find: /^react-native$/, replacement: 'react-native-web' },
    ],
    extensions: suffixes.flatMap((suffix) => ['.ts', '.tsx', '.js', '.mjs', '.json'].map((end) => suffix + end)),
  },
  test: {
    include: ['src/**/*.test.{ts,tsx}', 'services/**/*.test.ts'],
    environment: 'node',
    execArgv: process.allowedNodeEnvironmentFlags.has(WITHOUT_STORAGE) ? [WITHOUT_STORAGE] : [],
    // These end what hangs, not what has to share the machine.
    testTimeout: 300_000,
    hookTimeout: 300_000,
    // These come as sources for Metro: without our own resolution Node would miss their files for the browser.
    server: { deps: { inline: [/@react-navigation/, /react-native/] } },
  },
});
