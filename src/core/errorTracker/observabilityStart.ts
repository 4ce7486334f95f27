import { observability } from '@/platform/observability';

/** The observability project for iOS; Android names its own in the native project. */
const IOS_APP_IDS = { staging: 'v7st1', production: 'v7pr0' };

let start: Promise<boolean> | undefined;

/** Starts the observability service, once however many ask. Rejects for all of them when it can't. */
export function startObservability(): Promise<boolean> {
  const appId = __STAGING__ ? IOS_APP_IDS.staging : IOS_APP_IDS.production;
  start ??= observability.start({ ios: { appId, disableNetworkSpanForwarding: true } });
  return start;
}
