export interface LiveStoreSyncState {
  readonly loading: boolean;
  /** Whether the current run fills a catalogue that was empty or very old; null before the first run. */
  readonly shouldSync: boolean | null;
  readonly successTalks: string;
  readonly successTranslations: string;
  readonly errorTalks: string;
  readonly errorTranslations: string;
  /** The current run has ended. */
  readonly initialSyncSettled: boolean;
  readonly initialSyncSucceeded: boolean;
  /** Asks for a run, due or not; true when it succeeded. The same function for the component's whole life. */
  readonly refresh: () => Promise<boolean>;
}

const IDLE: LiveStoreSyncState = {
  loading: false,
  shouldSync: null,
  successTalks: '',
  successTranslations: '',
  errorTalks: '',
  errorTranslations: '',
  initialSyncSettled: false,
  initialSyncSucceeded: false,
  refresh: () => Promise.resolve(false),
};

// not built yet: decides when the content sync runs.
export function useLiveStoreSync(
  _enabled = true,
  _onComplete?: () => void,
  _isConnected?: boolean,
): LiveStoreSyncState {
  return IDLE;
}
