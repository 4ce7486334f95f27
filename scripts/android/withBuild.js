const { withAppBuildGradle, withGradleProperties } = require('expo/config-plugins');

const PROPERTIES = {
  // Without this the phone's key-value store refuses writes beyond 6 MB, and a like or a position would be lost.
  AsyncStorage_db_size_in_MB: '100',
  // Fifty native modules don't fit into what the template allows.
  'org.gradle.jvmargs': '-Xmx4g -XX:MaxMetaspaceSize=1g',
  // The error reporting needs it, beside the step below, where phones before Android 8 are served.
  'android.useFullClasspathForDexingTransform': 'true',
};

// Steps of the build that are ours, as files that Gradle reads from here.
const STEPS = ['desugaring', 'signing'];

const withProperties = (config) =>
  withGradleProperties(config, (android) => {
    const ours = Object.entries(PROPERTIES).map(([key, value]) => ({ type: 'property', key, value }));
    android.modResults = [...android.modResults.filter(({ key }) => !(key in PROPERTIES)), ...ours];
    return android;
  });

module.exports = (config) =>
  withAppBuildGradle(withProperties(config), (android) => {
    const lines = STEPS.map((name) => `apply from: "../../scripts/android/${name}.gradle"`);
    const others = android.modResults.contents.split('\n').filter((line) => !lines.includes(line));
    android.modResults.contents = [...others.join('\n').trimEnd().split('\n'), '', ...lines, ''].join('\n');
    return android;
  });
