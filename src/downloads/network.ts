import type { DownloadItem, QueueParams } from '@/account/stores/downloads';
import { type UserSettingsState, useUserSettingsStore } from '@/account/stores/settings';
import { getRuntimeStore, type RuntimeState, useRuntimeStore } from '@/core/stores/runtimeStore';

/** For developers: whether their switch may have every connection count as an expensive one. */
export const expensiveConnectionConfig: { readonly allowExpensiveConnectionOverride: boolean } = {
  allowExpensiveConnectionOverride: false,
};

type Connection = Pick<RuntimeState, 'networkType' | 'isConnectionExpensive' | 'expensiveConnectionOverride'>;

export function checkNetworkIsExpensive(connection: Connection): boolean {
  const { networkType, isConnectionExpensive, expensiveConnectionOverride } = connection;
  const isForced = expensiveConnectionConfig.allowExpensiveConnectionOverride && expensiveConnectionOverride;
  return networkType === 'cellular' || isConnectionExpensive || isForced;
}

/** What a download asks of the connection before it begins. */
export function useNetwork(): { readonly isConnected: boolean | undefined; readonly isConnectionExpensive: boolean } {
  const isConnected = useRuntimeStore((state) => state.isConnected);
  const isConnectionExpensive = useRuntimeStore(checkNetworkIsExpensive);
  return { isConnected, isConnectionExpensive };
}

export const useUserSettings = (): UserSettingsState => useUserSettingsStore();

/** Connection and settings as they are at this moment. */
export function readQueueConditions(): Omit<QueueParams, 'getVideoRecord'> {
  const { cellularDownloads, videoResolution } = useUserSettingsStore.getState();
  return {
    networkConnected: getRuntimeStore().isConnected === true,
    networkExpensive: checkNetworkIsExpensive(getRuntimeStore()),
    allowExpensive: cellularDownloads,
    videoResolution,
  };
}

/** A metered connection is for talks that were queued for it, unless the setting lets all of them use it. */
export const mayUseConnection = (
  { expensive = false }: DownloadItem,
  { networkExpensive, allowExpensive }: Pick<QueueParams, 'networkExpensive' | 'allowExpensive'>,
): boolean => !networkExpensive || allowExpensive || expensive;
