/*
 * Restarts the local server whenever the app becomes active with an initialized download store;
 * the second component feeds the first from the stores, and nothing is drawn.
 */
import { useEffect } from 'react';
import { useDownloadStore } from '@/account/stores/downloads';
import { type RuntimeState, useRuntimeStore } from '@/core/stores/runtimeStore';
import { restartLocalServer } from './localServer';

interface Props {
  readonly appState: RuntimeState['appState'];
  readonly isDownloadStoreInitialized: boolean;
}

export function InternalServer({ appState, isDownloadStoreInitialized }: Props): null {
  useEffect(() => {
    // Whichever condition comes true last triggers the restart, and each return to the foreground
    // repeats it.
    if (appState === 'active' && isDownloadStoreInitialized) void restartLocalServer();
  }, [appState, isDownloadStoreInitialized]);
  return null;
}

export function InternalServerWithAppState() {
  const appState = useRuntimeStore((state) => state.appState);
  const isDownloadStoreInitialized = useDownloadStore((state) => state.isInitialized);
  return <InternalServer appState={appState} isDownloadStoreInitialized={isDownloadStoreInitialized} />;
}
