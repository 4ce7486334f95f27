// Writes dist/assetlinks.json, with which the hosts of our links tell each phone that this app may open them. The phone
// compares its fingerprint with the key that the installed package is signed with: the one that the settings of the build
// name, or those given as arguments, where a store signs with a key of its own.
import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { ROOT } from './prepare.mjs';

function fingerprintOfKey() {
  const { ANDROID_KEYSTORE: keystore, ANDROID_KEYSTORE_PASSWORD: password, ANDROID_KEY_ALIAS: alias } = process.env;
  if (!keystore || !password || !alias)
    return fail('Set ANDROID_KEYSTORE, ANDROID_KEYSTORE_PASSWORD and ANDROID_KEY_ALIAS.');
  const { stdout, stderr, error } = spawnSync(
    'keytool',
    ['-exportcert', '-keystore', keystore, '-alias', alias, '-storepass:env', 'ANDROID_KEYSTORE_PASSWORD'],
    { cwd: ROOT },
  );
  if (error) return fail(`keytool, which comes with Java, does not start: ${error.message}`);
  // It says what went wrong where the certificate would be.
  if (stdout[0] !== 0x30) return fail(`keytool gives no certificate: ${stdout}${stderr}`);
  return createHash('sha256').update(stdout).digest('hex').toUpperCase().match(/../g).join(':');
}

function fail(message) {
  console.error(message);
  process.exit(1);
}

const { expo } = JSON.parse(readFileSync(path.join(ROOT, 'app.json'), 'utf8'));
const given = process.argv.slice(2);
const statement = {
  relation: ['delegate_permission/common.handle_all_urls'],
  target: {
    namespace: 'android_app',
    package_name: expo.android.package,
    sha256_cert_fingerprints: given.length > 0 ? given : [fingerprintOfKey()],
  },
};

mkdirSync(path.join(ROOT, 'dist'), { recursive: true });
writeFileSync(path.join(ROOT, 'dist', 'assetlinks.json'), `${JSON.stringify([statement], null, 2)}\n`);
const { LINK_HOSTS } = await import('./android/withLinks.js');
console.log(['dist/assetlinks.json is written. It belongs to:', ...LINK_HOSTS.map(addressAt)].join('\n'));

function addressAt(host) {
  return `https://${host}/.well-known/assetlinks.json`;
}
