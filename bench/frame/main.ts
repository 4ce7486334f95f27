// Every file in `bench` exports functions that measure; this one runs those whose name holds the first argument.
import { readdir } from 'node:fs/promises';
import path from 'node:path';
import { ROOT } from '../../e2e/bundle';
import { type Measure, run } from './run';

async function main(wanted?: string): Promise<boolean> {
  const files = (await readdir(path.join(ROOT, 'bench'))).filter((file) => file.endsWith('.ts')).sort();
  const measures: Record<string, Measure> = {};
  for (const file of files) {
    const { default: _, ...functions } = await import(`../${file}`);
    Object.assign(measures, functions);
  }
  return run(measures, process.env.CHROMIUM, wanted);
}

main(process.argv[2]).then((isWhole) => process.exit(isWhole ? 0 : 1));
