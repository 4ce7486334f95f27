const { mkdirSync, writeFileSync } = require('node:fs');
const path = require('node:path');
const { withAndroidManifest, withDangerousMod } = require('expo/config-plugins');

// Kept streams play from a server on the phone itself, which speaks plain HTTP. Everything else stays encrypted, but
// for the bundler of a debug build.
const NAME = 'network_security';
const rules = (hosts) => `<?xml version="1.0" encoding="utf-8"?>
<network-security-config>
  <domain-config cleartextTrafficPermitted="true">
${hosts.map((host) => `    <domain includeSubdomains="false">${host}</domain>`).join('\n')}
  </domain-config>
</network-security-config>
`;
const DEBUG_HOSTS = ['127.0.0.1', 'localhost', '10.0.2.2'];
const HOSTS = { main: ['127.0.0.1'], debug: DEBUG_HOSTS, debugOptimized: DEBUG_HOSTS };

const withRules = (config) =>
  withDangerousMod(config, [
    'android',
    (android) => {
      for (const [kind, hosts] of Object.entries(HOSTS)) {
        const folder = path.join(android.modRequest.platformProjectRoot, 'app', 'src', kind, 'res', 'xml');
        mkdirSync(folder, { recursive: true });
        writeFileSync(path.join(folder, `${NAME}.xml`), rules(hosts));
      }
      return android;
    },
  ]);

module.exports = (config) =>
  withAndroidManifest(withRules(config), (android) => {
    const [application] = android.modResults.manifest.application;
    application.$['android:networkSecurityConfig'] = `@xml/${NAME}`;
    return android;
  });
