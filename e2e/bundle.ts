import path from 'node:path';
import { type BuildOptions, build } from 'esbuild';

export const ROOT = path.resolve(__dirname, '..');
const ENDINGS = ['.tsx', '.ts', '.mjs', '.js'];

/** One script of a file and all that it imports; `side` chooses between `index.node.ts` and `index.web.ts`. */
export async function bundle(file: string, side: 'node' | 'web' = 'web'): Promise<string> {
  const suffixes = side === 'node' ? ['.node', '.web'] : ['.web'];
  const platform: BuildOptions =
    side === 'node'
      ? { platform: 'node', format: 'esm', packages: 'external' }
      : { define: { 'process.env': '{}', global: 'globalThis', 'import.meta.url': 'self.location.href' } };
  const { outputFiles } = await build({
    entryPoints: [path.join(ROOT, file)],
    bundle: true,
    write: false,
    jsx: 'automatic',
    loader: { '.js': 'jsx', '.png': 'dataurl', '.wasm': 'dataurl' },
    external: ['*.db'],
    alias: { 'react-native': 'react-native-web' },
    resolveExtensions: [...suffixes.flatMap((suffix) => ENDINGS.map((end) => suffix + end)), ...ENDINGS, '.json'],
    logLevel: 'error',
    ...platform,
    define: { 'process.env.NODE_ENV': '"production"', __DEV__: 'false', ...platform.define },
  });
  return outputFiles?.[0]?.text ?? '';
}
