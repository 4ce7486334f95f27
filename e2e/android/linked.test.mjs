// What a Gradle build would stumble over first, found without an SDK: whether the native half of each linked package fits
// the installed React Native.
import assert from 'node:assert/strict';
import { execFileSync } from 'node:child_process';
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { test } from 'node:test';

const run = (command, ...args) =>
  execFileSync(command, args, { encoding: 'utf8', stdio: ['ignore', 'pipe', 'pipe'], maxBuffer: 1 << 28 });
const autolinking = (...args) =>
  JSON.parse(run('node_modules/.bin/expo-modules-autolinking', ...args, '--platform', 'android', '--json'));

const IS_SOURCE = /\.(kt|java)$/;
const IS_UNUSED = /(^|\/)(build|test|androidTest|oldarch|oldArch|paper)(\/|$)/;
const sources = (folder) =>
  readdirSync(folder, { recursive: true })
    .filter((file) => IS_SOURCE.test(file) && !IS_UNUSED.test(file))
    .map((file) => ({ file, text: readFileSync(path.join(folder, file), 'utf8') }));

const { dependencies } = autolinking('react-native-config');
const expoModules = autolinking('resolve').modules.flatMap(({ packageName, projects }) =>
  projects.map(({ sourceDir }) => [packageName, sourceDir]),
);
/** The native sources of every linked package, by its name. */
const folders = new Map([
  ...Object.entries(dependencies).map(([name, { platforms }]) => [name, platforms.android.sourceDir]),
  ...expoModules,
]);

/** What React Native's code generation writes for a package. */
function generateFor(root, config, out) {
  const schema = path.join(out, 'schema.json');
  const sourceFolder = path.join(root, config.jsSrcsDir ?? '.');
  const combine = 'node_modules/@react-native/codegen/lib/cli/combine/combine-js-to-schema-cli.js';
  run(process.execPath, combine, '--platform', 'android', schema, sourceFolder);
  const generate = 'node_modules/react-native/scripts/generate-specs-cli.js';
  const javaPackage = config.android?.javaPackageName ?? 'com.facebook.fbreact.specs';
  const names = ['--libraryName', config.name, '--javaPackageName', javaPackage];
  run(process.execPath, generate, '--platform', 'android', '--schemaPath', schema, '--outputDir', out, ...names);
  return sources(out);
}

/** The methods that the generated classes and interfaces leave to the package, by their names. */
const wantedMethods = (generated) =>
  generated
    .map(({ file, text }) => ({ name: path.basename(file, '.java'), text }))
    .filter(({ name }) => /(Spec|Interface)$/.test(name))
    .map(({ name, text }) => {
      const method = name.endsWith('Spec')
        ? /(?:public|protected) abstract [\w<>., ]+? (\w+)\(/g
        : /^\s*void (\w+)\(/gm;
      return { name, methods: [...text.matchAll(method)].map(([, found]) => found) };
    });

function findLacking(name, { root, platforms }) {
  const { codegenConfig } = JSON.parse(readFileSync(path.join(root, 'package.json'), 'utf8'));
  if (!codegenConfig) return [];
  const out = mkdtempSync(path.join(os.tmpdir(), 'vyk-linked-'));
  const wanted = wantedMethods(generateFor(root, codegenConfig, out));
  rmSync(out, { recursive: true, force: true });

  const own = sources(path.join(platforms.android.sourceDir, 'src'));
  return wanted.flatMap(({ name: type, methods }) => {
    const users = own.filter(({ text }) => new RegExp(`\\b${type}\\b`).test(text)).map(({ text }) => text);
    if (users.length === 0) return []; // a view for other systems
    const lacking = methods.filter((method) => !new RegExp(`\\b${method}\\s*\\(`).test(users.join('\n')));
    return lacking.map((method) => `${name}: ${type}.${method}`);
  });
}

test('each linked package has the native methods that its JavaScript calls', () => {
  assert.ok(folders.size > 40, 'the packages are found');
  const lacking = Object.entries(dependencies).flatMap(([name, dependency]) => findLacking(name, dependency));
  assert.deepEqual(lacking, []);
});

const DECLARATION =
  /\b(?:class|interface|object|typealias|fun|val|var)\s+(?!interface\b)(?:<[^>]+>\s*)?(?:[\w<>?.]+\.)?(\w+)/g;
const IMPORT = /^\s*import\s+(?:static\s+)?(com\.facebook\.react(?!\.viewmanagers)[\w.]*)\.(\w+)\s*(?:;|$| as )/gm;

/** All names that stand in packages of React Native, by package; a few of those are parts of linked ones. */
function declaredNames() {
  const declared = new Map();
  for (const folder of ['node_modules/react-native/ReactAndroid/src/main/java', ...folders.values()]) {
    for (const { text } of sources(folder)) {
      const [, place] = /^\s*package\s+([\w.]+)/m.exec(text) ?? [];
      if (!place?.startsWith('com.facebook.')) continue;
      const names = declared.get(place) ?? declared.set(place, new Set()).get(place);
      for (const [, name] of text.matchAll(DECLARATION)) names.add(name);
    }
  }
  return declared;
}

test('each class of React Native that a linked package imports exists', () => {
  const declared = declaredNames();
  const isThere = (place, name) => {
    // A name within a class stands in that class's package.
    const parts = [...place.split('.'), name];
    return parts.some((part, at) => at > 2 && declared.get(parts.slice(0, at).join('.'))?.has(part));
  };
  const lost = [...folders].flatMap(([name, folder]) =>
    sources(folder).flatMap(({ file, text }) =>
      [...text.matchAll(IMPORT)]
        .filter(([, place, imported]) => !/^(BuildConfig|R)$/.test(imported) && !isThere(place, imported))
        .map(([, place, imported]) => `${name}: ${file} imports ${place}.${imported}`),
    ),
  );
  assert.deepEqual(lost, []);
});
