const { mkdirSync, writeFileSync } = require('node:fs');
const path = require('node:path');
const { withAndroidManifest, withDangerousMod } = require('expo/config-plugins');

// What a new phone takes over from the old one; naming something leaves out all else. So the session stays behind, whose
// key can't leave the phone, and so does the push service's identifier of the device.
const KEPT = [
  ...['RKStorage', 'RKStorage-wal', 'RKStorage-journal'].map((path) => ({ domain: 'database', path })), // the stores
  // Says that the layout is turned round, as the stores do: they must agree, or it would never be turned again.
  { domain: 'sharedpref', path: 'com.facebook.react.modules.i18nmanager.I18nUtil.xml' },
];

const included = KEPT.map(({ domain, path }) => `  <include domain="${domain}" path="${path}"/>`).join('\n');
const document = (content) => `<?xml version="1.0" encoding="utf-8"?>\n${content}\n`;

const FILES = {
  backup: document(`<full-backup-content>\n${included}\n</full-backup-content>`), // Android 11 and before
  transfer: document(
    `<data-extraction-rules>\n${['cloud-backup', 'device-transfer']
      .map((way) => `<${way}>\n${included}\n</${way}>`)
      .join('\n')}\n</data-extraction-rules>`,
  ),
};

const withRules = (config) =>
  withDangerousMod(config, [
    'android',
    (android) => {
      const folder = path.join(android.modRequest.platformProjectRoot, 'app', 'src', 'main', 'res', 'xml');
      mkdirSync(folder, { recursive: true });
      for (const [name, text] of Object.entries(FILES)) writeFileSync(path.join(folder, `${name}.xml`), text);
      return android;
    },
  ]);

module.exports = (config) =>
  withAndroidManifest(withRules(config), (android) => {
    const [application] = android.modResults.manifest.application;
    application.$['android:fullBackupContent'] = '@xml/backup';
    application.$['android:dataExtractionRules'] = '@xml/transfer';
    return android;
  });
