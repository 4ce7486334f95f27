// After each install: puts our changes to other packages (patches/) into them, and notes which ones are in.
import { spawnSync } from 'node:child_process';
import { writeFileSync } from 'node:fs';
import { bin, PATCHES_NOTE, ROOT, readPatches } from './prepare.mjs';

const { status, stdout, stderr } = spawnSync(bin('patch-package'), ['--error-on-fail', '--error-on-warn'], {
  cwd: ROOT,
  encoding: 'utf8',
});
if (status !== 0) {
  console.error(`${stdout}${stderr}
A patch in patches/ is for another version of its package than the installed one. Go back to that version, or make the
same changes in node_modules/ again, write them down with \`npx patch-package <package>\` and remove the older patch.`);
  process.exit(1);
}
writeFileSync(PATCHES_NOTE, readPatches());
