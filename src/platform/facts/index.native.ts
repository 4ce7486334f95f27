import { applicationId, getAndroidId, nativeApplicationVersion, nativeBuildVersion } from 'expo-application';
import { DeviceType, deviceType, manufacturer, modelName, osVersion, platformApiLevel } from 'expo-device';
import { expo } from '../../../app.json';
import { channel } from '../channel';
import type { FactsFacility } from './types';

export const facts = {
  facts: {
    version: nativeApplicationVersion ?? expo.version,
    buildNumber: nativeBuildVersion ?? String(expo.android.versionCode),
    applicationId: applicationId ?? expo.android.package,
    isProduction: channel === 'production',
    isStaging: channel === 'staging',
    isEndToEndTest: channel === 'test',
    isTablet: deviceType === DeviceType.TABLET,
    os: 'android',
    apiLevel: platformApiLevel ?? 0,
    osVersion: osVersion ?? '',
    model: modelName ?? '',
    manufacturer: manufacturer ?? '',
  },
  uniqueId: async () => getAndroidId(),
} satisfies FactsFacility;
