// Does nothing in this app: stays empty, since nobody calls `play`. What plays is in `player/session` and in `podcasts`.
/**
 * A loaded playlist and the player that presents it, for those who ask whether there is one. Both sessions keep their
 * own state, so this one stays empty until somebody calls `play`.
 */
import { create } from 'zustand';
import { useUserSettingsStore } from '@/account/stores/settings';
import type { IMediaPlayerItemMediaType, IMediaPlayerMode, IMediaPlayerPlaybackState } from '@/core/enums';
import { NavigationService } from '@/core/navigation/NavigationService';
import { createTurns } from '@/core/turns';
import { getLiveStoreDatabase } from '@/data/database/front';
import { findLanguageByCode, languageToSubtitle, type SubtitleOption } from '@/data/queries/languages';
import { getSubtitleLanguage, type SubtitleLanguageOption } from '@/i18n/languages';
import { getPodcastPlaylistItem, getTalkPlaylistItem, type MediaPlayerEntry } from './playlistEntries';

export interface PlayConfig {
  readonly mediaType?: IMediaPlayerItemMediaType;
  readonly initialSubtitleLanguageId?: string;
  readonly initialSubtitleLanguage?: SubtitleOption | SubtitleLanguageOption;
  readonly initialPlayerMode?: IMediaPlayerMode;
  readonly disableAds?: boolean;
  /**
   * Further keys pass through `completeConfig` unchanged and end up in the store's `config`.
   */
  readonly [other: string]: unknown;
}

/** Seconds. */
interface Progress {
  readonly currentPreroll: number;
  readonly currentPostroll: number;
  /** The segment before the talk included. */
  readonly currentTime: number;
  readonly currentProgress: number;
}

interface PlayerState {
  readonly currentMode: IMediaPlayerMode;
  readonly currentIndex?: number;
  readonly currentPlaybackState?: IMediaPlayerPlaybackState;
}

interface MediaPlayerData extends Progress, PlayerState {
  readonly playlist: readonly MediaPlayerEntry[];
  readonly sourceContext: string;
  readonly currentSubtitle?: string;
  readonly currentStreamHost?: string;
  readonly playbackSpeed: number;
  readonly playbackSpeedPicker: boolean;
  readonly config?: PlayConfig;
  readonly currentItem?: MediaPlayerEntry;
  readonly navigationSpacer?: boolean;
}

export interface MediaPlayerState extends MediaPlayerData {
  clear(): void;
  configSet(config: PlayConfig): void;
  playlistSet(playlist: readonly MediaPlayerEntry[]): void;
  sourceContextSet(sourceContext: string): void;
  /** Values of 0 change nothing. */
  currentProgressSet(update: Partial<Progress>): void;
  currentSubtitleSet(code: string | undefined): void;
  currentStreamHostSet(host: string | undefined): void;
  playerStateChanged(update: Partial<MediaPlayerData>): void;
  /** From a quarter to twice the speed; others change nothing. */
  playbackSpeedSet(speed: number | undefined): void;
  playbackSpeedPickerSet(isOpen: boolean): void;
  requestChange(request: unknown): void;
  /** Returns the way to stop listening. */
  subscribeToRequestChange(listener: (request: unknown) => void): () => void;
  /** The last call wins. */
  play(ids?: readonly (string | number)[], config?: PlayConfig): Promise<void>;
}

const AT_START: Progress = { currentPreroll: 0, currentPostroll: 0, currentTime: 0, currentProgress: 0 };

/**
 * What `clear` goes back to. The keys that must vanish are not listed here, since spreading this
 * over the old state can overwrite a value but not remove its key.
 */
const EMPTY: MediaPlayerData = {
  ...AT_START,
  playlist: [],
  currentMode: 'CLOSED',
  sourceContext: '',
  currentSubtitle: undefined,
  currentStreamHost: undefined,
  playbackSpeed: 1,
  playbackSpeedPicker: false,
};

/** There only while something is loaded; `clear` takes them away altogether. */
export const MATERIALISED_KEYS = [
  'config',
  'currentIndex',
  'currentItem',
  'currentPlaybackState',
  'navigationSpacer',
] as const;

const CLEAR_DELAY_MS = 100;
const SETTLE_MS = 50; // a player that shows the old playlist lets go of it first

const wait = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

/**
 * The listeners and the turns live in this closure and not in the state, so `clear` leaves
 * subscriptions as they are.
 */
export const useMediaPlayerStore = create<MediaPlayerState>()((set, get) => {
  const listeners = new Set<(request: unknown) => void>();
  const plays = createTurns();

  return {
    ...EMPTY,
    clear() {
      // The current state comes first so that the actions survive; the empty data then covers the
      // rest.
      const state: Partial<MediaPlayerState> = { ...get(), ...EMPTY };
      for (const key of MATERIALISED_KEYS) delete state[key];
      // `true` replaces the state instead of merging into it. A merge would keep the deleted keys
      // with their old values.
      set(state as MediaPlayerState, true);
    },
    configSet: (config) => set({ config }),
    // A new list starts from the beginning, without the times, subtitle and stream host of the
    // last one. `currentIndex` and `currentItem` are not touched here; they follow with
    // `playerStateChanged`.
    playlistSet: (playlist) => set({ ...AT_START, playlist, currentSubtitle: undefined, currentStreamHost: undefined }),
    sourceContextSet: (sourceContext) => set({ sourceContext }),
    // With `currentTime` at 12, an update to 0 leaves 12. A return to 0 comes from `playlistSet`,
    // from `clear` or from a value given to `playerStateChanged`.
    currentProgressSet: (update) =>
      set((state) => ({
        currentPreroll: update.currentPreroll || state.currentPreroll,
        currentPostroll: update.currentPostroll || state.currentPostroll,
        currentTime: update.currentTime || state.currentTime,
        currentProgress: update.currentProgress || state.currentProgress,
      })),
    currentSubtitleSet: (currentSubtitle) => set({ currentSubtitle }),
    currentStreamHostSet: (currentStreamHost) => set({ currentStreamHost }),
    playerStateChanged: (update) =>
      set((state) => {
        const { playlist, currentItem: present } = state;
        const { currentIndex, currentMode } = update;
        // An index picks from the loaded list, and one past its end gives undefined. Without an
        // index, or while the list is empty, the present item stays.
        const currentItem = playlist.length > 0 && currentIndex !== undefined ? playlist[currentIndex] : present;
        // The derived values come after the update, so they win over a `currentItem` or
        // `navigationSpacer` that it may carry.
        return { ...update, currentItem, navigationSpacer: currentItem && currentMode === 'MINI' };
      }),
    playbackSpeedSet(playbackSpeed) {
      // The first check drops undefined, 0 and NaN; 0.25 and 2 themselves are allowed.
      if (playbackSpeed && playbackSpeed >= 0.25 && playbackSpeed <= 2) set({ playbackSpeed });
    },
    playbackSpeedPickerSet(playbackSpeedPicker) {
      // `set` tells subscribers even when the value is the same, hence the comparison.
      if (playbackSpeedPicker !== get().playbackSpeedPicker) set({ playbackSpeedPicker });
    },
    requestChange(request) {
      // Goes over a copy, so a listener that unsubscribes or adds another one doesn't change this
      // round.
      for (const listener of [...listeners]) {
        try {
          listener(request);
        } catch {
          // The others still hear of it.
        }
      }
    },
    subscribeToRequestChange(listener) {
      // In a Set, a function that is added twice is called once, and the first removal ends both
      // subscriptions.
      listeners.add(listener);
      return () => listeners.delete(listener);
    },

    async play(ids = [], wanted = {}) {
      // Taken before the first `await`, so that a later call can outdate this one at each of the
      // checks below.
      const isCurrent = plays.take();
      const preferred = getSubtitleLanguage(useUserSettingsStore.getState().preferredSubtitleLanguage);
      // Only an old playlist costs the 50 ms; with nothing loaded the work goes on at once.
      if (get().playlist.length > 0) {
        get().clear();
        await wait(SETTLE_MS);
        if (!isCurrent()) return;
      }
      const sourceContext = NavigationService.getParam<string | undefined>('sourceContext', undefined) || undefined;
      const config = await completeConfig(wanted, preferred);
      if (!isCurrent()) return;
      const playlist: MediaPlayerEntry[] = [];
      // One after the other, so the entries keep the order of `ids`. An id without an entry is
      // left out and doesn't stop the rest.
      for (const id of ids) {
        const entry = await findEntry(id, config.mediaType, sourceContext);
        if (entry) playlist.push(entry);
      }
      // The last check stands after all lookups. The three writes below run without an `await`, so
      // no other call can get in between them. When nothing was found, no write happens, and an
      // old playlist is gone by then.
      if (!isCurrent() || playlist.length === 0) return;
      get().configSet(config);
      get().playlistSet(playlist);
      get().sourceContextSet(sourceContext ?? '');
    },
  };
});

const INITIAL_MODES: Partial<Record<IMediaPlayerItemMediaType, IMediaPlayerMode>> = {
  AUDIO: 'PORTRAIT',
  PODCAST: 'PORTRAIT',
  VIDEO: 'INLINE',
};

/**
 * Fills in what the caller left open. The language named by its id comes first if the database has
 * it, then the caller's `initialSubtitleLanguage`, then the user's preference. The mode follows
 * the media type unless the caller names one: 'VIDEO' gives 'INLINE', and without a media type it
 * stays undefined.
 */
async function completeConfig(config: PlayConfig, preferred: SubtitleLanguageOption | undefined): Promise<PlayConfig> {
  const { initialSubtitleLanguageId, mediaType } = config;
  // The database is asked for only when there is a language to look up.
  const database = initialSubtitleLanguageId ? await getLiveStoreDatabase() : undefined;
  const language =
    initialSubtitleLanguageId && database ? await findLanguageByCode(database, initialSubtitleLanguageId) : null;
  return {
    ...config,
    disableAds: false,
    initialSubtitleLanguage: language ? languageToSubtitle(language) : (config.initialSubtitleLanguage ?? preferred),
    initialPlayerMode: config.initialPlayerMode ?? (mediaType && INITIAL_MODES[mediaType]),
  };
}

/** Talks are numbered; whatever else has an id is an episode. */
async function findEntry(
  id: string | number,
  mediaType: IMediaPlayerItemMediaType | undefined,
  sourceContext: string | undefined,
): Promise<MediaPlayerEntry | undefined> {
  // Both 12 and '12' give 12, while 'abc' gives NaN and so counts as an episode.
  const talkId = Number.parseInt(String(id), 10);
  const isEpisode = mediaType === 'PODCAST' || Number.isNaN(talkId);
  const episode = isEpisode ? await getPodcastPlaylistItem(String(id)) : undefined;
  // Without an episode the id is looked up among the talks, also after a search for an episode
  // that found none.
  return episode ?? getTalkPlaylistItem(talkId, mediaType, sourceContext);
}

/** Later, so that whoever still shows the playlist goes first. */
export async function clearMediaPlayerAfterDelay(): Promise<void> {
  await wait(CLEAR_DELAY_MS);
  useMediaPlayerStore.getState().clear();
}

/** While it is under way, a further call does nothing. */
function oneAtATime(work: () => Promise<void>): () => Promise<void> {
  let isUnderWay = false;
  return async () => {
    // The extra caller's promise resolves at once and not when the running work ends.
    if (isUnderWay) return;
    isUnderWay = true;
    try {
      await work();
    } finally {
      // Also after a failure; otherwise one rejected run would block the calls after it.
      isUnderWay = false;
    }
  };
}

/**
 * Calls within the same 100 ms lead to one clearing. The flag belongs to this wrapper, so direct
 * calls of `clearMediaPlayerAfterDelay` are not held back by it.
 */
export const clearMediaPlayerOnAppMounted = oneAtATime(clearMediaPlayerAfterDelay);
