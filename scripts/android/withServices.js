const { AndroidConfig, withAndroidManifest, withMainApplication } = require('expo/config-plugins');

// The makers' identifiers that native code reads. Each is a setting of the build (see the README); without it the
// facility stays out of the native project and the app's own half switches it off.
const {
  EXPO_PUBLIC_CLEVERTAP_ACCOUNT_ID,
  CLEVERTAP_TOKEN,
  CLEVERTAP_REGION,
  EXPO_PUBLIC_EMBRACE_APP_ID,
  EMBRACE_API_TOKEN,
  GOOGLE_SERVICES_FILE,
} = process.env;

const MESSAGES = {
  $: {
    'android:name': 'com.clevertap.android.sdk.pushnotification.fcm.FcmMessageListenerService',
    'android:exported': 'false',
  },
  'intent-filter': [{ action: [{ $: { 'android:name': 'com.google.firebase.MESSAGING_EVENT' } }] }],
};

const withMessagingIdentity = (config) =>
  withAndroidManifest(config, (android) => {
    const application = AndroidConfig.Manifest.getMainApplicationOrThrow(android.modResults);
    const identity = {
      CLEVERTAP_ACCOUNT_ID: EXPO_PUBLIC_CLEVERTAP_ACCOUNT_ID,
      CLEVERTAP_TOKEN,
      CLEVERTAP_REGION,
      CLEVERTAP_NOTIFICATION_ICON: 'notification_icon', // as the notifications' plugin calls it in app.json
    };
    for (const [name, value] of Object.entries(identity)) {
      if (value) AndroidConfig.Manifest.addMetaDataItemToMainApplication(application, name, value);
    }
    application.service = [...(application.service ?? []), MESSAGES];
    return android;
  });

/** A push that starts the app is told to its JavaScript only when the SDK is there before the first screen. */
const withMessagingStart = (config) =>
  withMainApplication(config, (android) => {
    const source = android.modResults.contents;
    const begin = 'super.onCreate()';
    if (!source.includes(begin)) throw new Error(`MainApplication has no ${begin} to start the messaging SDK at`);
    android.modResults.contents = source.replace(
      begin,
      `com.clevertap.android.sdk.ActivityLifecycleCallback.register(this)
    ${begin}
    com.clevertap.react.CleverTapRnAPI.initReactNativeIntegration(this)`,
    );
    return android;
  });

function withObservability(config) {
  const withEmbrace = require('@embrace-io/react-native/lib/app.plugin.js').default;
  const appId = EXPO_PUBLIC_EMBRACE_APP_ID;
  return withEmbrace(config, { androidAppId: appId, iOSAppId: appId, apiToken: EMBRACE_API_TOKEN });
}

module.exports = (config) => {
  if (GOOGLE_SERVICES_FILE) config.android = { ...config.android, googleServicesFile: GOOGLE_SERVICES_FILE };
  if (EXPO_PUBLIC_CLEVERTAP_ACCOUNT_ID) config = withMessagingStart(withMessagingIdentity(config));
  // Bundling reads this file, too, and needs no token.
  if (EXPO_PUBLIC_EMBRACE_APP_ID && EMBRACE_API_TOKEN) config = withObservability(config);
  return config;
};
