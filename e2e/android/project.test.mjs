// The native project as it is written for an Android build, read as text: no SDK is needed for that.
import assert from 'node:assert/strict';
import { execFileSync, spawnSync } from 'node:child_process';
import {
  cpSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { after, before, test } from 'node:test';

const root = process.cwd();
const folder = mkdtempSync(path.join(os.tmpdir(), 'vyk-project-'));
const read = (file) => readFileSync(path.join(folder, 'android', file), 'utf8');

const IDENTIFIERS = {
  EXPO_PUBLIC_CLEVERTAP_ACCOUNT_ID: 'account-1',
  CLEVERTAP_TOKEN: 'token-1',
  EXPO_PUBLIC_EMBRACE_APP_ID: 'app-1',
  EMBRACE_API_TOKEN: 'upload-1',
  GOOGLE_SERVICES_FILE: './google-services.json',
};

const PARTS = ['app.json', 'package.json', 'package-lock.json', 'patches', 'src/assets', 'scripts'];

const runScript = (settings) =>
  spawnSync(process.execPath, ['scripts/androidProject.mjs'], {
    cwd: folder,
    env: { ...process.env, ...settings, CI: '1', EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1' },
    encoding: 'utf8',
  });

function writeProject(settings) {
  const { status, stderr } = runScript(settings);
  assert.equal(status, 0, stderr);
}

/** The text of each file that the project's own code consists of. */
function readProject() {
  const files = readdirSync(path.join(folder, 'android'), { recursive: true });
  const texts = files.filter((file) => /\.(gradle|java|json|kt|properties|xml)$/.test(file)).sort();
  return Object.fromEntries(texts.map((file) => [file, read(file)]));
}

before(() => {
  for (const name of PARTS) cpSync(path.join(root, name), path.join(folder, name), { recursive: true });
  symlinkSync(path.join(root, 'node_modules'), path.join(folder, 'node_modules'));
  writeFileSync(path.join(folder, 'google-services.json'), '{}');
  writeProject(IDENTIFIERS);
});
after(() => rmSync(folder, { recursive: true, force: true }));

test('a project that is written again is the same', () => {
  const first = readProject();
  writeProject(IDENTIFIERS);
  assert.deepEqual(readProject(), first);
});

test('a changed patch is installed before the project is written', () => {
  const note = path.join(folder, 'installed');
  const tools = path.join(folder, 'tools');
  const patch = path.join(folder, 'patches/new.patch');
  mkdirSync(tools);
  writeFileSync(path.join(tools, 'npm'), `#!/bin/sh\necho "$1" > '${note}'\nexit 1\n`, { mode: 0o755 });
  writeFileSync(patch, 'another change');
  const { status } = runScript({ PATH: `${tools}${path.delimiter}${process.env.PATH}` });
  rmSync(patch);
  assert.equal(readFileSync(note, 'utf8'), 'ci\n');
  assert.equal(status, 1, 'nothing is written without it');
});

/** The elements of this kind, each as it stands in the manifest. */
const elements = (manifest, kind) =>
  [...manifest.matchAll(new RegExp(`<${kind} [^>]*?(?:/>|>[^]*?</${kind}>)|<${kind}>[^]*?</${kind}>`, 'g'))].map(
    ([element]) => element,
  );
const attribute = (element, name) => new RegExp(`android:${name}="([^"]*)"`).exec(element)?.[1];
const nameOf = (element) => attribute(element, 'name').split('.').at(-1);

/** Whether a tap on this link in a browser opens the app. The system joins all that one filter lists. */
function isOpenedBy(manifest, link) {
  const { protocol, hostname, pathname } = new URL(link);
  return elements(manifest, 'intent-filter').some((filter) => {
    const names = [...elements(filter, 'action'), ...elements(filter, 'category')].map(nameOf);
    const data = elements(filter, 'data');
    const listed = (name) => data.map((element) => attribute(element, name)).filter((value) => value !== undefined);
    const isListed = (name, fits) => listed(name).length === 0 || listed(name).some(fits);
    return (
      ['VIEW', 'DEFAULT', 'BROWSABLE'].every((name) => names.includes(name)) &&
      listed('scheme').includes(protocol.slice(0, -1)) &&
      isListed('host', (host) => host === hostname) &&
      isListed('pathPrefix', (prefix) => pathname.startsWith(prefix))
    );
  });
}

test('the project asks for what the app uses, and the system finds its player and its services', () => {
  const manifest = read('app/src/main/AndroidManifest.xml');
  const permissions = elements(manifest, 'uses-permission');
  const isBlocked = (element) => element.includes('tools:node="remove"');
  assert.deepEqual(permissions.filter((element) => !isBlocked(element)).map(nameOf), [
    'FOREGROUND_SERVICE',
    'FOREGROUND_SERVICE_MEDIA_PLAYBACK',
    'INTERNET',
    'VIBRATE',
    'WAKE_LOCK',
  ]);
  assert.deepEqual(permissions.filter(isBlocked).map(nameOf), [
    'READ_EXTERNAL_STORAGE',
    'SYSTEM_ALERT_WINDOW',
    'WRITE_EXTERNAL_STORAGE',
  ]);
  assert.deepEqual(elements(manifest, 'service').map(nameOf), ['VideoPlaybackService', 'FcmMessageListenerService']);
  assert.match(elements(manifest, 'activity')[0], /android:supportsPictureInPicture="true"/);
  const hostsOf = (kind) => read(`app/src/${kind}/res/xml/network_security.xml`).match(/[\w.]+(?=<\/domain>)/g);
  assert.deepEqual(hostsOf('main'), ['127.0.0.1']);
  for (const kind of ['debug', 'debugOptimized']) assert.ok(hostsOf(kind).includes('localhost'), kind);
});

test('links to talks and podcasts open the app, all others of the same hosts stay in the browser', () => {
  const manifest = read('app/src/main/AndroidManifest.xml');
  const links = {
    'vyk://mylibrary': true,
    'https://vyk.example/talks/1': true,
    'https://www.vyk.example/talks/1': true,
    'https://links.vyk.example/click/1': true,
    'https://links.vyk.example/external/1': true,
    'https://partner-links.vyk.example/click/1': true,
    'https://partner-links.vyk.example/external/1': true,
    'https://korvi-links.vyk.example/click/1': true,
    'https://korvi-links.vyk.example/external/1': true,
    'https://listen.vyk.example/listen_links/1': true,
    'https://pod.vyk.example/1': true,
    'https://links.vyk.example/unsubscribe/1': false,
    'https://www.vyk.example/about': false,
    'https://vyk.example/click/1': false,
    'https://listen.vyk.example/talks/1': false,
  };
  const opened = Object.keys(links).map((link) => [link, isOpenedBy(manifest, link)]);
  assert.deepEqual(Object.fromEntries(opened), links);

  const start = read('app/src/main/java/com/vyk/android/MainActivity.kt');
  assert.match(start, /if \(isReturn \|\| savedInstanceState != null\) intent\.data = null\s+super\.onCreate\(null\)/);
  assert.match(start, /fun onNewIntent\(intent: android\.content\.Intent\) \{\s+setIntent\(intent\)/);
});

test('Gradle has the memory it needs, serves older phones and signs with the key of the settings', () => {
  const properties = Object.fromEntries(
    [...read('gradle.properties').matchAll(/^([\w.]+)=(.*)$/gm)].map(([, name, value]) => [name, value]),
  );
  assert.equal(properties.AsyncStorage_db_size_in_MB, '100');
  assert.equal(properties['org.gradle.jvmargs'], '-Xmx4g -XX:MaxMetaspaceSize=1g');
  assert.equal(properties['android.useFullClasspathForDexingTransform'], 'true');

  const build = read('app/build.gradle');
  const steps = [...build.matchAll(/^apply from: "\.\.\/\.\.\/(.+)"$/gm)].map(([, file]) =>
    readFileSync(path.join(folder, file), 'utf8'),
  );
  assert.match(steps.join(), /coreLibraryDesugaringEnabled true/);
  assert.match(steps.join(), /signingConfig signingConfigs\.release/);
  assert.match(build, /^ {8}release \{$/m, 'the build type that the signing changes');
});

test('a new phone takes over the stores, and neither the session nor what names the old phone', () => {
  const application = elements(read('app/src/main/AndroidManifest.xml'), 'application')[0];
  for (const name of ['fullBackupContent', 'dataExtractionRules']) {
    const rules = read(`app/src/main/res/${attribute(application, name).slice(1)}.xml`);
    assert.deepEqual(
      [...new Set(rules.match(/(?<=<include ).*(?=\/>)/g))],
      [
        'domain="database" path="RKStorage"',
        'domain="database" path="RKStorage-wal"',
        'domain="database" path="RKStorage-journal"',
        'domain="sharedpref" path="com.facebook.react.modules.i18nmanager.I18nUtil.xml"',
      ],
    );
  }
});

test("the makers' services find their identifiers, and a build without them leaves the services out", () => {
  const manifest = read('app/src/main/AndroidManifest.xml');
  assert.match(manifest, /CLEVERTAP_ACCOUNT_ID" android:value="account-1"/);
  const icon = /CLEVERTAP_NOTIFICATION_ICON" android:value="(\w+)"/.exec(manifest)[1];
  assert.ok(existsSync(path.join(folder, `android/app/src/main/res/drawable-xxhdpi/${icon}.png`)));
  assert.match(read('app/src/main/java/com/vyk/android/MainApplication.kt'), /initReactNativeIntegration\(this\)/);
  assert.match(read('app/src/main/embrace-config.json'), /"app_id": "app-1"/);
  assert.match(read('app/build.gradle'), /com\.google\.gms\.google-services/);

  writeProject(Object.fromEntries(Object.keys(IDENTIFIERS).map((name) => [name, ''])));
  assert.doesNotMatch(read('app/src/main/AndroidManifest.xml'), /clevertap/i);
  assert.doesNotMatch(read('app/src/main/java/com/vyk/android/MainApplication.kt'), /clevertap|embrace/i);
  assert.doesNotMatch(read('app/build.gradle'), /google-services|embrace/);
});

const hasKeytool = spawnSync('keytool', ['-help']).error === undefined;

test('the file that lets hosts open the app names the key of the settings', { skip: !hasKeytool }, () => {
  execFileSync(process.execPath, ['scripts/assetlinks.mjs'], {
    cwd: folder,
    env: {
      ...process.env,
      ANDROID_KEYSTORE: 'android/app/debug.keystore',
      ANDROID_KEYSTORE_PASSWORD: 'android',
      ANDROID_KEY_ALIAS: 'androiddebugkey',
    },
  });
  const [{ target }] = JSON.parse(readFileSync(path.join(folder, 'dist/assetlinks.json'), 'utf8'));
  assert.equal(target.package_name, 'com.vyk.android');
  assert.match(target.sha256_cert_fingerprints.join(), /^FA:C6:17:45:DC(:[0-9A-F]{2}){27}$/); // every template has it
});

test('an install brings our changes of other packages, and one of another version says what to do', () => {
  const modules = path.join(folder, 'node_modules');
  rmSync(modules);
  for (const patch of readdirSync(path.join(root, 'patches'))) {
    const changed = `node_modules/${patch.split('+')[0]}`;
    cpSync(path.join(root, changed), path.join(folder, changed), { recursive: true });
  }
  symlinkSync(path.join(root, 'node_modules/.bin'), path.join(modules, '.bin'));
  const service = 'react-native-video/android/src/main/java/com/brentvatne/exoplayer/VideoPlaybackService.kt';
  const source = () => readFileSync(path.join(modules, service), 'utf8');
  const patched = source();
  execFileSync(path.join(modules, '.bin/patch-package'), ['--reverse'], { cwd: folder, stdio: 'ignore' });
  assert.notEqual(source(), patched);

  const install = () => spawnSync(process.execPath, ['scripts/patch.mjs'], { cwd: folder, encoding: 'utf8' });
  assert.equal(install().status, 0);
  assert.equal(source(), patched);

  const facts = path.join(modules, 'react-native-video/package.json');
  writeFileSync(facts, readFileSync(facts, 'utf8').replace(/"version": "[^"]+"/, '"version": "6.99.0"'));
  const { status, stderr } = install();
  assert.equal(status, 1);
  assert.match(stderr, /Go back to that version, or make the\s+same changes in node_modules\/ again/);
});
