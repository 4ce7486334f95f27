const { AndroidConfig, withAndroidManifest, withMainActivity } = require('expo/config-plugins');

// What plays ends with the app's activity, which therefore stays where the system would end it or make it anew.

// On home's Back the system keeps it by itself only where the home screen started it, not a link or a push.
const BACK = 'override fun invokeDefaultOnBackPressed() {';
const STAY = `
      if (moveTaskToBack(true)) return`;

const withLastBack = (config) =>
  withMainActivity(config, (android) => {
    const source = android.modResults.contents;
    if (!source.includes(BACK)) throw new Error(`MainActivity has no "${BACK}" to stay at`);
    android.modResults.contents = source.replace(BACK, BACK + STAY);
    return android;
  });

module.exports = (config) =>
  withAndroidManifest(withLastBack(config), (android) => {
    const activity = AndroidConfig.Manifest.getMainActivityOrThrow(android.modResults);
    activity.$['android:configChanges'] += '|fontScale'; // React Native lays its texts out anew
    return android;
  });
