const { mkdirSync, writeFileSync } = require('node:fs');
const path = require('node:path');
const { withAndroidManifest, withDangerousMod } = require('expo/config-plugins');

// What a new phone takes over from the old one; naming something leaves out all else. So the session stays behind, whose
// key can't leave the phone, and so does the push service's identifier of the device.
const KEPT = `
    <include domain="database" path="RKStorage"/>
    <include domain="database" path="RKStorage-wal"/>
    <include domain="database" path="RKStorage-journal"/>
    <!-- The direction of the layout. The stores tell it, too: both must agree, or it would never be turned again. -->
    <include domain="sharedpref" path="com.facebook.react.modules.i18nmanager.I18nUtil.xml"/>`;

const RULES = {
  // Android 11 and before
  backup: `<full-backup-content>${KEPT}
</full-backup-content>`,
  transfer: `<data-extraction-rules>
  <cloud-backup>${KEPT}
  </cloud-backup>
  <device-transfer>${KEPT}
  </device-transfer>
</data-extraction-rules>`,
};

const withRules = (config) =>
  withDangerousMod(config, [
    'android',
    (android) => {
      const folder = path.join(android.modRequest.platformProjectRoot, 'app', 'src', 'main', 'res', 'xml');
      mkdirSync(folder, { recursive: true });
      for (const [name, rules] of Object.entries(RULES)) {
        writeFileSync(path.join(folder, `${name}.xml`), `<?xml version="1.0" encoding="utf-8"?>\n${rules}\n`);
      }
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
