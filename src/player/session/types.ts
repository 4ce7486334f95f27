import type { StoreApi } from 'zustand';
import type { PlayerProperties } from '@/analytics/eventCatalogue';
import type { DubbedStreams } from '@/data/dubbing/languages';
import type { useVocariLanguagePreference } from '@/data/dubbing/preference';
import type { VideoVocariData } from '@/data/queries/videos';
import type { SideLoadedTextTrack, VideoViewHandle } from '@/platform/videoView/types';
import type { PlayerMode } from '../playerMode';
import type { PlayerMetadata, PlaylistContext, PlaylistItem } from '../playlistItem';
import type { SubtitleEntry } from '../subtitles/subtitleEntry';

/** Where a talk goes on once its length is known. */
export interface Resume {
  readonly videoId: number;
  /** From 0 to 1. */
  readonly progress: number;
  /** The very place, where somebody chose one. */
  readonly timeSec?: number;
  readonly autoPlay: boolean;
}

/**
 * The one video session: which talk is loaded, whether it plays and where it shows. It lives above all screens; the
 * players are told here what to do and report here what they did. What is drawn stands in the two stores, the rest is
 * read by the players and by the session's own parts, which need no redraw for it.
 */
export interface VideoSession {
  readonly ui: StoreApi<VideoPlayerUI>;
  readonly progress: StoreApi<VideoPlayerProgress>;
  resume: Resume | undefined;
  /** The view of the mounted player. */
  view: VideoViewHandle | null;
  /** Where the mounted player puts its seek; it takes it away when it goes. */
  readonly seekFunctionRef: { current: ((seconds: number) => void) | null };
  /** The circumstances under which the last talk was started. */
  playlistContext: PlaylistContext;
  /** A kept stream below the local server's root, while that server has no address yet. */
  pendingHlsLocalUri: string | null;
  /** Raised with each talk: subtitles found for an earlier one are dropped. */
  subtitleGeneration: number;
  /** Somebody turned the subtitles off for the talk of this generation: no later list turns them on again. */
  silencedGeneration: number | undefined;
  readonly following: Following;
  dubbing: DubbingInputs;
  /** The address of a chosen voice that isn't there: until it is chosen again, its talk is heard in its own. */
  missingVoice: string | undefined;
}

export interface Frame {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

/** State and operations of the one video session. Position and duration have their own record, see below. */
export interface VideoPlayerUI extends LoadedTalk, Presentation, Subtitles, NextTalk, DubbedAudio, DubbingPill {}

/** Changes several times a second: only what shows the time reads it. */
export interface VideoPlayerProgress {
  readonly positionMsLocal: number;
  setPositionMsLocal(positionMs: number): void;
  readonly durationMs: number | undefined;
  setDurationMs(durationMs: number | undefined): void;
}

export interface VideoData {
  readonly uri?: string;
  readonly mediaType: string;
  readonly videoId?: number;
  readonly title?: string;
  readonly thumbnailUrl?: string;
  readonly youtubeIdentifier?: string;
  readonly artist?: string;
  readonly description?: string;
}

export interface StartMedia {
  readonly uri?: string;
  readonly type?: string;
  /** Spelled as the callers of old spell it. */
  readonly youtube_indentifier?: string;
}

export interface StartOptions {
  /** Whether a talk that goes on where it was left plays at once. */
  readonly autoPlay?: boolean;
  /** In place of where the talk was left. */
  readonly startSec?: number;
  readonly currentIndex?: number;
  readonly title?: string;
  readonly videoId?: number;
  readonly playerMode?: PlayerMode;
  readonly thumbnailUrl?: string;
  readonly artist?: string;
  readonly description?: string;
  readonly playlist?: readonly PlaylistItem[];
  readonly playlistContext?: PlaylistContext;
  readonly metadata?: PlayerMetadata;
  readonly initialSubtitleLanguageId?: string;
}

/** Which talk is loaded, and how it plays. */
export interface LoadedTalk {
  /** Whether the talk should play; it may still be loading. */
  readonly isPlayingLocal: boolean;
  setIsPlayingLocal(isPlaying: boolean): void;
  /** Every try to load the talk has failed. It plays again with the next press, or with the network. */
  readonly hasGivenUp: boolean;
  /** For every button that shows whether the talk plays. */
  togglePlaying(): void;
  /** What the player loads; nothing when no talk is open. Clearing it closes the player. */
  readonly source: string | undefined;
  setSource(source: string | undefined): void;
  /** The seek bar is being dragged. */
  readonly isScrubbing: boolean;
  setIsScrubbing(isScrubbing: boolean): void;
  readonly playbackSpeed: number;
  setPlaybackSpeed(speed: number): void;
  /** The talk that plays and those that follow it. */
  readonly playlist: readonly PlaylistItem[];
  readonly currentIndex: number;
  setCurrentIndex(index: number): void;
  /** Stays when the player closes, until another talk starts. */
  readonly videoData: VideoData | undefined;
  setVideoData(videoData: VideoData | undefined): void;
  readonly playerMetadata: PlayerMetadata | undefined;
  setPlayerMetadata(metadata: PlayerMetadata | undefined): void;
  start(media: StartMedia, options: StartOptions): Promise<void>;
  seekToSeconds(seconds: number): void;
  /** From the beginning. */
  replay(): void;
}

export type PlayerModeRequest = PlayerMode | ((current: PlayerMode) => PlayerMode);

/** Where the player shows. */
export interface Presentation {
  readonly playerMode: PlayerMode;
  /** A request: the session decides. */
  setPlayerMode(request: PlayerModeRequest): void;
  /** The user swiped the player into the bar; to be told before the mode is requested. Redraws nothing. */
  setMinimizedByUser(isMinimized: boolean): void;
  isMinimizedByUser(): boolean;
  /** An onboarding or sign-in screen is in front: the player stays out of sight. */
  readonly isOnAuthScreen: boolean;
  setIsOnAuthScreen(isOnAuthScreen: boolean): void;
}

export interface Subtitles {
  /** A subtitle code or "off". */
  readonly selectedSubtitle: string;
  setSelectedSubtitle(code: string): void;
  readonly availableSubtitles: readonly SubtitleEntry[];
  setAvailableSubtitles(subtitles: readonly SubtitleEntry[]): void;
  readonly localTextTracks: readonly SideLoadedTextTrack[];
  setLocalTextTracks(tracks: readonly SideLoadedTextTrack[]): void;
}

export interface NextVideoData {
  readonly id: string;
  readonly url: string;
  readonly title?: string;
  readonly thumbnailUrl?: string;
  readonly artist?: string;
  readonly description?: string;
  readonly youtubeIdentifier?: string;
}

/** The talk that follows: known and got ready while the present one plays, and begun without a new start. */
export interface NextTalk {
  readonly nextVideoData: NextVideoData | undefined;
  /** What the next talk will play, once that is known. */
  readonly nextResolvedUri: string | undefined;
  watchNext(): Promise<void>;
  /** Whether the session took over the talk that the device's player went on to by itself. */
  onNativeAutoAdvance(uri: string): boolean;
}

export interface Candidate {
  readonly data: NextVideoData;
  readonly item: PlaylistItem;
  resolvedUri?: string;
}

/** What the session remembers of the talks that follow. */
export interface Following {
  /** The next talk, and the one that was next before: the device's player may still have that one in its queue. */
  next: Candidate | undefined;
  previous: Candidate | undefined;
  /** Ids of the talks that were played since somebody last chose one, the latest last. */
  played: readonly string[];
  /** The inputs of the address that was resolved last, or is being resolved. */
  resolvedFor: string;
  /** Raised with each talk: a queue or an address found for an earlier one is dropped. */
  generation: number;
  /** Of the talk before: it stays in the player as it is while the present one's address is still looked for. */
  leftSource: string | undefined;
  /** A page that turns to its new talk when the app returns. */
  heldPage: { readonly from: string; readonly to: string } | undefined;
}

/** In which language the talk is heard. */
export interface DubbedAudio {
  readonly hasDubbedStreams: boolean;
  readonly dubbedStreams: DubbedStreams | undefined;
  /** Languages of the dubbed streams, sorted. */
  readonly availableLanguages: readonly string[];
  readonly selectedLanguage: string | undefined;
  readonly originalLanguage: string;
  /** Dubbed audio is heard now. */
  readonly vocariEnabled: boolean;
  /** Nobody ever chose dubbed audio, or against it. */
  readonly isVocariFirstTime: boolean;
  switchLanguage(code: string): void;
  toggleVocari(isOn: boolean): void;
  commitLanguage(code: string): void;
  readonly isSwitchingLanguage: boolean;
  setIsSwitchingLanguage(isSwitching: boolean): void;
  /** Where the talk's subtitles are listed. */
  readonly subtitlesMetadataUrl: string | undefined;
  /** `source`, or the stream in the chosen language. */
  readonly sourceUrl: string | undefined;
  setVocariAnalyticsGetter(getter: (() => PlayerProperties) | undefined): void;
}

/** What the choice of a stream goes by, handed over by `useDubbedAudioSwitch`. */
export interface DubbingInputs {
  /** The talk that the data tell of. */
  readonly videoId: number | undefined;
  readonly data: VideoVocariData | undefined;
  readonly preference: Pick<
    ReturnType<typeof useVocariLanguagePreference>,
    'preferredLanguage' | 'switchLanguage' | 'vocariEnabled' | 'isFirstTime' | 'setVocariEnabled' | 'isHydrated'
  >;
}

/** Where the pill for dubbed audio stands, and the tooltip that tells of it once. */
export interface DubbingPill {
  readonly vocariPillFrame: Frame | undefined;
  setVocariPillFrame(frame: Frame | undefined): void;
  readonly isVocariPillShown: boolean;
  setIsVocariPillShown(isShown: boolean): void;
  readonly isVocariFeatureTooltipOpen: boolean;
  setIsVocariFeatureTooltipOpen(isOpen: boolean): void;
  /** The tooltip is open and has a pill to point to. */
  readonly isVocariFeatureTooltipCardVisible: boolean;
}
