/**
 * The one video session: which talk is loaded, whether it plays and where it shows. It lives above all screens; the
 * players are told here what to do and report here what they did.
 */
import { createStore, type StoreApi } from 'zustand';
import { type DownloadState, useDownloadStore } from '@/account/stores/downloads';
import { useVideosProgressStore } from '@/account/stores/progress';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { NavigationService } from '@/core/navigation/NavigationService';
import { logWithColor } from '@/data/database/log';
import type { VideoViewHandle } from '@/platform/videoView/types';
import { listLocalTextTracks, readDownloadedSubtitles } from './downloadedSubtitles';
import { PLAYER_MODE } from './playerMode';
import type { PlaylistContext } from './playlistItem';
import { type DownloadedSource, isResumable, resolveDownloadedSource, resolvePlayerModeRequest } from './rules';
import { NO_SUBTITLES, SUBTITLES_OFF } from './subtitles/subtitleEntry';
import type {
  PlayerModeRequest,
  StartMedia,
  StartOptions,
  VideoPlayerProgress,
  VideoPlayerUI,
} from './videoPlayerContext';

/** Where a talk goes on once its length is known. */
export interface Resume {
  readonly videoId: number;
  /** From 0 to 1. */
  readonly progress: number;
  readonly autoPlay: boolean;
}

export interface VideoSession {
  readonly ui: StoreApi<VideoPlayerUI>;
  readonly progress: StoreApi<VideoPlayerProgress>;
  /** Read by the players, which need no redraw for it. */
  readonly resume: Resume | undefined;
  /** The view of the mounted player. */
  view: VideoViewHandle | null;
  /** Where the mounted player puts its seek; it takes it away when it goes. */
  readonly seekFunctionRef: { current: ((seconds: number) => void) | null };
  /** The circumstances under which the last talk was started. */
  readonly playlistContext: PlaylistContext;
  /** Keeps a waiting download in step with the local file server; returns the way to stop. */
  followDownloads(): () => void;
}

const NO_CONTEXT: PlaylistContext = { recommendedList: [], isAuthenticated: false };

const isNumber = (value: unknown): value is number => typeof value === 'number' && Number.isFinite(value);
const ignoreFailure = (action: () => void) => {
  try {
    action();
  } catch {
    // The view may be on its way out; the session's own state stands.
  }
};

export function createVideoSession(): VideoSession {
  let isMinimizedByUser = false;
  let reloading: ReturnType<typeof setTimeout> | undefined;
  /** A kept stream below the local server's root, while that server has no address yet. */
  let pendingHlsLocalUri: string | null = null;
  /** Raised with each talk: subtitles found for an earlier one are dropped. */
  let subtitleGeneration = 0;

  const progress = createStore<VideoPlayerProgress>()((_set, get, store) => ({
    positionMsLocal: 0,
    setPositionMsLocal: (positionMsLocal) => change(store, get, { positionMsLocal }),
    durationMs: undefined,
    setDurationMs: (durationMs) => change(store, get, { durationMs }),
  }));

  const ui = createStore<VideoPlayerUI>()((_set, get, store) => {
    const update = (next: Partial<VideoPlayerUI>) => change(store, get, next);
    const setter =
      <K extends keyof VideoPlayerUI>(key: K) =>
      (value: VideoPlayerUI[K]): void =>
        update({ [key]: value } as unknown as Partial<VideoPlayerUI>);

    const setSource = (source: string | undefined) => {
      clearTimeout(reloading);
      update({ source });
    };

    return {
      isPlayingLocal: false,
      setIsPlayingLocal: setter('isPlayingLocal'),
      source: undefined,
      setSource,
      playerMode: PLAYER_MODE.NORMAL,
      setPlayerMode: (request) => {
        const mode = decideMode(request, get());
        if (mode !== PLAYER_MODE.MINI) isMinimizedByUser = false;
        update({ playerMode: mode });
      },
      setMinimizedByUser: (isMinimized) => {
        isMinimizedByUser = isMinimized;
      },
      isMinimizedByUser: () => isMinimizedByUser,
      isScrubbing: false,
      setIsScrubbing: setter('isScrubbing'),
      playbackSpeed: 1,
      setPlaybackSpeed: setter('playbackSpeed'),
      selectedSubtitle: SUBTITLES_OFF,
      setSelectedSubtitle: setter('selectedSubtitle'),
      availableSubtitles: NO_SUBTITLES,
      setAvailableSubtitles: setter('availableSubtitles'),
      playlist: [],
      currentIndex: 0,
      setCurrentIndex: setter('currentIndex'),
      videoData: undefined,
      setVideoData: setter('videoData'),
      playerMetadata: undefined,
      setPlayerMetadata: setter('playerMetadata'),
      isOnAuthScreen: false,
      setIsOnAuthScreen: setter('isOnAuthScreen'),
      localTextTracks: [],
      setLocalTextTracks: setter('localTextTracks'),

      async start(media, options) {
        clearTimeout(reloading);
        const { videoId } = options;
        const downloaded = findDownload(media, options);
        const uri = downloaded?.uri || media.uri || undefined;
        pendingHlsLocalUri = downloaded?.pendingHlsLocalUri ?? null;
        session.playlistContext = options.playlistContext ?? NO_CONTEXT;
        session.resume = findResume(options);
        // A talk that goes on where it was left waits for its length; the player then starts it. The YouTube player
        // finds the place by itself.
        const isPlayingLocal = session.resume === undefined || Boolean(media.youtube_indentifier);

        const isReload = uri !== undefined && uri === get().source;
        const { currentIndex = 0 } = options;
        progress.setState({ positionMsLocal: 0, durationMs: undefined });
        update({
          selectedSubtitle: options.initialSubtitleLanguageId || SUBTITLES_OFF,
          availableSubtitles: NO_SUBTITLES,
          localTextTracks: downloaded ? listLocalTextTracks(downloaded.download) : [],
          playlist: options.playlist ?? [],
          currentIndex: options.playlist && currentIndex >= 0 ? currentIndex : 0,
          videoData: {
            uri,
            mediaType: media.type ?? 'video',
            videoId: isNumber(videoId) ? videoId : undefined,
            title: options.title,
            thumbnailUrl: downloaded?.thumbnailUrl ?? options.thumbnailUrl,
            youtubeIdentifier: media.youtube_indentifier,
            artist: options.artist,
            description: options.description,
          },
          playerMetadata: options.metadata,
          isPlayingLocal,
          ...(uri && { source: isReload ? undefined : uri }),
        });
        // The player goes away with its source and comes back afresh, unless the talk was closed in between.
        if (isReload) reloading = setTimeout(() => update({ source: uri }), 0);
        if (options.playerMode) get().setPlayerMode(options.playerMode);
        applyDownloadedSubtitles(downloaded, options.initialSubtitleLanguageId);
      },

      seekToSeconds(seconds) {
        const target = isNumber(seconds) ? Math.max(0, seconds) : 0;
        if (session.seekFunctionRef.current) {
          session.seekFunctionRef.current(target);
        } else if (session.view) {
          progress.getState().setPositionMsLocal(target * 1000);
          ignoreFailure(() => session.view?.seek(target));
        }
      },
      replay() {
        progress.getState().setPositionMsLocal(0);
        ignoreFailure(() => session.view?.seek(0));
        update({ isPlayingLocal: true });
      },

      // not built yet: the next talk.
      nextVideoData: undefined,
      nextResolvedUri: undefined,
      watchNext: () => Promise.resolve(),
      onNativeAutoAdvance: () => false,

      // not built yet: changing the spoken language while a talk plays.
      hasDubbedStreams: false,
      dubbedStreams: undefined,
      availableLanguages: [],
      selectedLanguage: undefined,
      originalLanguage: 'en',
      vocariEnabled: false,
      isVocariFirstTime: true,
      switchLanguage: () => {},
      toggleVocari: () => {},
      commitLanguage: () => {},
      isSwitchingLanguage: false,
      setIsSwitchingLanguage: setter('isSwitchingLanguage'),
      subtitlesMetadataUrl: undefined,
      sourceUrl: undefined,
      isVocariFeatureTooltipOpen: false,
      setIsVocariFeatureTooltipOpen: (isOpen) =>
        update({
          isVocariFeatureTooltipOpen: isOpen,
          isVocariFeatureTooltipCardVisible: isOpen && get().isVocariPillShown,
        }),
      vocariPillFrame: undefined,
      setVocariPillFrame: setter('vocariPillFrame'),
      isVocariPillShown: false,
      setIsVocariPillShown: (isShown) =>
        update({
          isVocariPillShown: isShown,
          isVocariFeatureTooltipCardVisible: isShown && get().isVocariFeatureTooltipOpen,
        }),
      isVocariFeatureTooltipCardVisible: false,
      setVocariAnalyticsGetter: () => {},
    };
  });

  function applyDownloadedSubtitles(downloaded: DownloadedSource | null, chosenCode?: string): void {
    subtitleGeneration++;
    const generation = subtitleGeneration;
    if (!downloaded) return;
    void readDownloadedSubtitles(downloaded.download, chosenCode).then((offer) => {
      if (!offer || generation !== subtitleGeneration) return;
      ui.setState({ availableSubtitles: offer.availableSubtitles, selectedSubtitle: offer.selectedCode });
    });
  }

  const session: { -readonly [K in keyof VideoSession]: VideoSession[K] } = {
    ui,
    progress,
    resume: undefined,
    view: null,
    seekFunctionRef: { current: null },
    playlistContext: NO_CONTEXT,
    followDownloads: () => {
      const playFromServer = ({ internalServerUrl }: DownloadState) => {
        if (!internalServerUrl || !pendingHlsLocalUri) return;
        const source = internalServerUrl + pendingHlsLocalUri;
        pendingHlsLocalUri = null;
        const { source: present, videoData, isPlayingLocal, setSource } = ui.getState();
        // A talk that was closed while it waited stays closed.
        if (!present) return;
        const { positionMsLocal, durationMs } = progress.getState();
        const videoId = videoData?.videoId;
        if (videoId !== undefined && durationMs && positionMsLocal > 0)
          session.resume = { videoId, progress: positionMsLocal / durationMs, autoPlay: isPlayingLocal };
        setSource(source);
      };
      return useDownloadStore.subscribe(playFromServer);
    },
  };
  return session;
}

/** Nobody hears of a value that was there already. */
function change<S extends object>(store: StoreApi<S>, get: () => S, next: Partial<S>): void {
  const state = get();
  if ((Object.keys(next) as (keyof S)[]).some((key) => !Object.is(state[key], next[key]))) store.setState(next);
}

function findDownload({ type = 'video' }: StartMedia, { videoId }: StartOptions): DownloadedSource | null {
  if (type !== 'video' || !isNumber(videoId)) return null;
  const { downloads, internalServerUrl } = useDownloadStore.getState();
  return resolveDownloadedSource(videoId, downloads, internalServerUrl);
}

function findResume({ videoId, autoPlay }: StartOptions): Resume | undefined {
  if (!isNumber(videoId)) return undefined;
  const progress = useVideosProgressStore.getState().progress[String(videoId)];
  return isResumable(progress) ? { videoId, progress, autoPlay: Boolean(autoPlay) } : undefined;
}

function decideMode(request: PlayerModeRequest, { playerMode, videoData }: VideoPlayerUI) {
  const requestedMode = typeof request === 'function' ? request(playerMode) : request;
  const current = NavigationService.getCurrentRoute();
  const route = current && { name: current.name, videoIdParam: current.params?.id };
  const playingVideoId = videoData?.videoId;
  const { mode, vetoed, reason } = resolvePlayerModeRequest({ requestedMode, route, playingVideoId });
  const line =
    `[PlayerModeGuard] requested=${requestedMode} route=${route?.name ?? 'unknown'}/${route?.videoIdParam ?? '-'} ` +
    `playing=${playingVideoId ?? '-'} -> ${vetoed ? 'vetoed' : 'allowed'} (${reason})`;
  logWithColor(line, vetoed ? 'yellow' : 'green');
  ErrorTracker.logMessageInfo(line, {
    requested: requestedMode,
    routeName: route?.name,
    routeId: route?.videoIdParam,
    playingVideoId,
    resolvedMode: mode,
    vetoed,
    reason,
  });
  return mode;
}
