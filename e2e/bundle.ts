import path from 'node:path';
import { type BuildOptions, build, type Plugin } from 'esbuild';

export const ROOT = path.resolve(__dirname, '..');
const ENDINGS = ['.tsx', '.ts', '.mjs', '.js'];

/** Megabytes that no test looks at: the device's own font is shown instead. */
const withoutFonts: Plugin = {
  name: 'withoutFonts',
  setup: ({ onLoad }) => onLoad({ filter: /\.ttf$/ }, () => ({ contents: 'module.exports = "/no-font.ttf"' })),
};

/** One script of a file and all that it imports; `side` chooses between `index.node.ts` and `index.web.ts`. */
export async function bundle(file: string, side: 'node' | 'web' = 'web'): Promise<string> {
  const suffixes = side === 'node' ? ['.node', '.web'] : ['.web'];
  const platform: BuildOptions =
    side === 'node'
      ? { platform: 'node', format: 'esm', packages: 'external', external: ['*.db'] }
      : { define: { 'process.env': '{}', global: 'globalThis', 'import.meta.url': 'self.location.href' } };
  const { outputFiles } = await build({
    entryPoints: [path.join(ROOT, file)],
    bundle: true,
    write: false,
    jsx: 'automatic',
    alias: { 'react-native': 'react-native-web' },
    resolveExtensions: [...suffixes.flatMap((suffix) => ENDINGS.map((end) => suffix + end)), ...ENDINGS, '.json'],
    plugins: [withoutFonts],
    logLevel: 'error',
    ...platform,
    loader: { '.js': 'jsx', '.png': 'dataurl', '.wasm': 'dataurl', '.db': 'dataurl' },
    define: { 'process.env.NODE_ENV': '"production"', __DEV__: 'false', ...platform.define },
  });
  return outputFiles?.[0]?.text ?? '';
}
