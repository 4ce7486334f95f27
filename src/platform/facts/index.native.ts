import NetInfo from '@react-native-community/netinfo';
import { applicationId, getAndroidId, nativeApplicationVersion, nativeBuildVersion } from 'expo-application';
import {
  brand,
  DeviceType,
  deviceName,
  deviceType,
  manufacturer,
  modelName,
  osName,
  osVersion,
  platformApiLevel,
} from 'expo-device';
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
    osName: osName ?? 'Android',
    model: modelName ?? '',
    manufacturer: manufacturer ?? '',
    brand: brand ?? '',
  },
  uniqueId: async () => getAndroidId(),
  deviceName: async () => deviceName ?? '',
  async ipAddress() {
    const { details } = await NetInfo.fetch();
    return details && 'ipAddress' in details ? String(details.ipAddress ?? '') : '';
  },
} satisfies FactsFacility;
