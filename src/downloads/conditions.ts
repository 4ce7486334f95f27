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

export type QueueConditions = Omit<QueueParams, 'getVideoRecord'>;

/** Connection and settings as they are at this moment, and each change of them. */
export const queueConditions = {
  current(): QueueConditions {
    const { cellularDownloads, videoResolution } = useUserSettingsStore.getState();
    return {
      networkConnected: getRuntimeStore().isConnected === true,
      networkExpensive: checkNetworkIsExpensive(getRuntimeStore()),
      allowExpensive: cellularDownloads,
      videoResolution,
    };
  },
  subscribe(listener: () => void): () => void {
    let known = JSON.stringify(queueConditions.current());
    const compare = () => {
      const present = JSON.stringify(queueConditions.current());
      if (present === known) return;
      known = present;
      listener();
    };
    const stops = [useRuntimeStore.subscribe(compare), useUserSettingsStore.subscribe(compare)];
    return () => stops.forEach((stop) => void stop());
  },
};

/** A metered connection is for talks whose user has chosen it, unless the setting lets all of them use it. */
export const mayUseConnection = (
  { expensive = false }: DownloadItem,
  { networkConnected, networkExpensive, allowExpensive }: QueueConditions,
): boolean => networkConnected && (!networkExpensive || allowExpensive || expensive);
