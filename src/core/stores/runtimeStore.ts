import { create } from 'zustand';

export interface NetworkState {
  /** null while the device has not told. */
  readonly isConnected: boolean | null | undefined;
  /** Metered or cellular. */
  readonly isConnectionExpensive: boolean;
  readonly networkType: string;
  readonly cellularGeneration?: string | null;
}

/** What the device is doing right now. In memory only. */
export interface RuntimeState {
  /** Empty until the first report. */
  readonly appState: '' | 'active' | 'background';
  /** Absent until the first report. */
  readonly isConnected: boolean | undefined;
  readonly isConnectionExpensive: boolean;
  readonly networkType: string;
  /** A developer's switch: treat the connection as expensive. */
  readonly expensiveConnectionOverride: boolean;
  /** Only while on a cellular connection. */
  readonly cellularGeneration: string | undefined;
  setAppState(appState: 'active' | 'background'): void;
  setNetworkState(network: NetworkState): void;
  setExpensiveConnectionOverride(value: boolean): void;
}

export const useRuntimeStore = create<RuntimeState>()((set, get) => {
  /** Keeps the very same state when nothing differs, so that subscribers hear of each change once. */
  const change = (next: Partial<RuntimeState>) => {
    const state = get();
    const differs = (Object.keys(next) as (keyof RuntimeState)[]).some((key) => next[key] !== state[key]);
    if (differs) set(next);
  };
  return {
    appState: '',
    isConnected: undefined,
    isConnectionExpensive: false,
    networkType: 'unknown',
    expensiveConnectionOverride: false,
    cellularGeneration: undefined,
    setAppState: (appState) => change({ appState }),
    setNetworkState: ({ isConnected, isConnectionExpensive, networkType, cellularGeneration }) =>
      change({
        isConnected: isConnected ?? undefined,
        isConnectionExpensive,
        networkType,
        cellularGeneration: networkType === 'cellular' && cellularGeneration ? cellularGeneration : undefined,
      }),
    setExpensiveConnectionOverride: (expensiveConnectionOverride) => change({ expensiveConnectionOverride }),
  };
});

/** For code outside components. */
export const getRuntimeStore = useRuntimeStore.getState;
