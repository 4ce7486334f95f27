// The native project as it is written for an Android build, read as text: no SDK is needed for that.
import assert from 'node:assert/strict';
import { execFileSync } from 'node:child_process';
import { cpSync, mkdtempSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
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

function writeProject(settings) {
  execFileSync(
    path.join(root, 'node_modules/.bin/expo'),
    ['prebuild', '--platform', 'android', '--no-install', '--clean'],
    {
      cwd: folder,
      env: { ...process.env, ...settings, CI: '1', EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1' },
      stdio: ['ignore', 'ignore', 'inherit'],
    },
  );
}

before(() => {
  for (const name of ['app.json', 'package.json', 'src/assets', 'scripts/android']) {
    cpSync(path.join(root, name), path.join(folder, name), { recursive: true });
  }
  symlinkSync(path.join(root, 'node_modules'), path.join(folder, 'node_modules'));
  writeFileSync(path.join(folder, 'google-services.json'), '{}');
  writeProject(IDENTIFIERS);
});
after(() => rmSync(folder, { recursive: true, force: true }));

/** The elements of this kind, each as it stands in the manifest. */
const elements = (manifest, kind) =>
  [...manifest.matchAll(new RegExp(`<${kind} [^>]*?(?:/>|>[^]*?</${kind}>)`, 'g'))].map(([element]) => element);
const nameOf = (element) => /android:name="([^"]+)"/.exec(element)[1].split('.').at(-1);

test('the project asks for what the app uses, and the system finds its player, its links and its services', () => {
  const manifest = read('app/src/main/AndroidManifest.xml');
  const permissions = elements(manifest, 'uses-permission');
  const isBlocked = (element) => element.includes('tools:node="remove"');
  assert.deepEqual(permissions.filter((element) => !isBlocked(element)).map(nameOf), [
    'FOREGROUND_SERVICE',
    'FOREGROUND_SERVICE_MEDIA_PLAYBACK',
    'INTERNET',
    'VIBRATE',
  ]);
  assert.deepEqual(permissions.filter(isBlocked).map(nameOf), [
    'READ_EXTERNAL_STORAGE',
    'SYSTEM_ALERT_WINDOW',
    'WRITE_EXTERNAL_STORAGE',
  ]);
  assert.deepEqual(elements(manifest, 'service').map(nameOf), ['VideoPlaybackService', 'FcmMessageListenerService']);
  const [activity] = elements(manifest, 'activity');
  assert.match(activity, /android:supportsPictureInPicture="true"/);
  const claims = elements(activity, 'data').map((element) =>
    ['scheme', 'host', 'pathPrefix']
      .map((name) => new RegExp(`android:${name}="([^"]*)"`).exec(element)?.[1] ?? '')
      .join('|'),
  );
  assert.deepEqual(claims.sort(), [
    'https|korvi-links.vyk.example|/click/',
    'https|korvi-links.vyk.example|/external/',
    'https|links.vyk.example|/click/',
    'https|links.vyk.example|/external/',
    'https|listen.vyk.example|/listen_links/',
    'https|partner-links.vyk.example|/click/',
    'https|partner-links.vyk.example|/external/',
    'https|pod.vyk.example|/',
    'https|vyk.example|/talks/',
    'https|www.vyk.example|/talks/',
    'vyk||',
  ]);

  const start = read('app/src/main/java/com/vyk/android/MainActivity.kt');
  assert.match(start, /if \(isReturn \|\| savedInstanceState != null\) intent\.data = null\s+super\.onCreate\(null\)/);
  assert.match(start, /fun onNewIntent\(intent: android\.content\.Intent\) \{\s+setIntent\(intent\)/);

  assert.match(read('gradle.properties'), /^AsyncStorage_db_size_in_MB=100$/m);
  assert.deepEqual(read('app/src/main/res/xml/network_security.xml').match(/[\w.]+(?=<\/domain>)/g), ['127.0.0.1']);
});

test("the makers' services find their identifiers, and a build without them leaves the services out", () => {
  const messaging = /CLEVERTAP_ACCOUNT_ID" android:value="account-1"/;
  assert.match(read('app/src/main/AndroidManifest.xml'), messaging);
  assert.match(read('app/src/main/java/com/vyk/android/MainApplication.kt'), /initReactNativeIntegration\(this\)/);
  assert.match(read('app/src/main/embrace-config.json'), /"app_id": "app-1"/);
  assert.match(read('app/build.gradle'), /com\.google\.gms\.google-services/);

  writeProject(Object.fromEntries(Object.keys(IDENTIFIERS).map((name) => [name, ''])));
  assert.doesNotMatch(read('app/src/main/AndroidManifest.xml'), /clevertap/i);
  assert.doesNotMatch(read('app/src/main/java/com/vyk/android/MainApplication.kt'), /clevertap|embrace/i);
  assert.doesNotMatch(read('app/build.gradle'), /google-services|embrace/);
});
