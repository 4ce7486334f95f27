/*
 * Loads a talk into the session and controls its playback. start chooses between a downloaded file
 * and the stream, works out where to resume, resets what belonged to the earlier talk and then
 * hands over to the subtitles. The playback methods change the ui store and, for seeking, the
 * progress store and the view. start and setSource share the reload timer, which either of them
 * cancels. findDownload and findResume are also used when one talk follows another.
 */
import { useDownloadStore } from '@/account/stores/downloads';
import { useVideosProgressStore } from '@/account/stores/progress';
import type { PlaylistContext } from '../playlistItem';
import { callOffTalk } from '../playTalk';
import { type DownloadedSource, isResumable, resolveDownloadedSource } from '../rules';
import { NO_SUBTITLES, SUBTITLES_OFF } from '../subtitles/subtitleEntry';
import { isWithinReach, tellOffline } from '../withinReach';
import { setter, update } from './storeFields';
import { applyDownloadedSubtitles } from './subtitles';
import type { LoadedTalk, Resume, StartOptions, VideoSession } from './types';

export const NO_CONTEXT: PlaylistContext = { recommendedList: [], isAuthenticated: false };

export function createLoadedTalk(session: VideoSession): LoadedTalk {
  const { ui, progress, seekFunctionRef } = session;
  // Belongs to one session and lives as long as it does, so a later start or setSource can cancel
  // a reload that is still due.
  let reloading: ReturnType<typeof setTimeout> | undefined;
  const seekView = (seconds: number) => {
    // The stored position comes first, so it holds the target even if the view throws. The store
    // counts in milliseconds and the view in seconds: 12.5 is stored as 12500.
    progress.getState().setPositionMsLocal(seconds * 1000);
    try {
      session.view?.seek(seconds);
    } catch {
      // The view may be on its way out; the session's own state stands.
    }
  };

  return {
    isPlayingLocal: false,
    setIsPlayingLocal(isPlaying) {
      // One that waits for its length would begin by itself.
      if (!isPlaying && session.resume) session.resume = { ...session.resume, autoPlay: false };
      update(ui, { isPlayingLocal: isPlaying });
    },
    hasGivenUp: false,
    togglePlaying() {
      const { isPlayingLocal, hasGivenUp, setIsPlayingLocal, source } = ui.getState();
      // Retrying a source that cannot be reached would fail again, so the state stays as it is and
      // the person is told.
      if (hasGivenUp && !isWithinReach(source)) {
        tellOffline();
        return;
      }
      // After giving up, a press means another try, whatever isPlayingLocal still says.
      const isPlaying = hasGivenUp || !isPlayingLocal;
      // Whoever goes on with this talk waits for no other.
      if (isPlaying) callOffTalk();
      setIsPlayingLocal(isPlaying);
      update(ui, { hasGivenUp: false });
    },
    source: undefined,
    setSource(source) {
      // A reload that is still due would otherwise bring back the old source after this one was
      // set, or after the player was closed.
      clearTimeout(reloading);
      if (!source) callOffTalk();
      update(ui, { source });
    },
    isScrubbing: false,
    setIsScrubbing: setter(ui, 'isScrubbing'),
    playbackSpeed: 1,
    setPlaybackSpeed: setter(ui, 'playbackSpeed'),
    playlist: [],
    currentIndex: 0,
    setCurrentIndex: setter(ui, 'currentIndex'),
    videoData: undefined,
    setVideoData: setter(ui, 'videoData'),
    playerMetadata: undefined,
    setPlayerMetadata: setter(ui, 'playerMetadata'),

    async start(media, options) {
      clearTimeout(reloading);
      const { videoId } = options;
      // A missing type counts as video; for other types no download is looked up.
      const downloaded = (media.type ?? 'video') === 'video' ? findDownload(videoId) : null;
      const uri = downloaded?.uri || media.uri || undefined;
      session.pendingHlsLocalUri = downloaded?.pendingHlsLocalUri ?? null;
      session.playlistContext = options.playlistContext ?? NO_CONTEXT;
      session.resume = findResume(options);
      session.missingVoice = undefined;
      // Makes answers for the earlier talk outdated, such as a queue or an address that watchNext
      // still waits for.
      session.following.generation++;
      session.following.leftSource = undefined;
      session.following.played = [];
      // A talk that goes on where it was left waits for its length; the player then starts it. The YouTube player
      // finds the place by itself.
      const isPlayingLocal = session.resume === undefined || Boolean(media.youtube_indentifier);

      // Setting the same address again would change nothing in the store. The source is therefore
      // emptied first and put back by the timer.
      const isReload = uri !== undefined && uri === ui.getState().source;
      // An index of -1, as from a failed search, falls back to 0 below, and so does any index
      // without a playlist.
      const { currentIndex = 0 } = options;
      progress.setState({ positionMsLocal: 0, durationMs: undefined });
      ui.getState().setIsSwitchingLanguage(false);
      update(ui, {
        selectedSubtitle: options.initialSubtitleLanguageId || SUBTITLES_OFF,
        availableSubtitles: NO_SUBTITLES,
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
      if (isReload) reloading = setTimeout(() => update(ui, { source: uri }), 0);
      // Comes after the update, because the decision about the mode reads the id of the playing
      // talk from videoData.
      if (options.playerMode) ui.getState().setPlayerMode(options.playerMode);
      // Runs after the reset above, so the subtitles that are read from the file replace the empty
      // list and not the other way round.
      applyDownloadedSubtitles(session, downloaded, options.initialSubtitleLanguageId);
    },

    seekToSeconds(seconds) {
      // A negative or non-finite target becomes 0.
      const target = isNumber(seconds) ? Math.max(0, seconds) : 0;
      // A registered seek function takes precedence over the view; with neither, the call has no
      // effect.
      if (seekFunctionRef.current) seekFunctionRef.current(target);
      else if (session.view) seekView(target);
    },
    replay() {
      seekView(0);
      update(ui, { isPlayingLocal: true });
    },
  };
}

/**
 * NaN and the infinities are refused too, so an id that failed to convert finds neither a download
 * nor a place to resume.
 */
const isNumber = (value: unknown): value is number => typeof value === 'number' && Number.isFinite(value);

export function findDownload(videoId: number | undefined): DownloadedSource | null {
  const { downloads, internalServerUrl } = useDownloadStore.getState();
  return isNumber(videoId) ? resolveDownloadedSource(videoId, downloads, internalServerUrl) : null;
}

const LATEST_START = 0.98; // beyond, a talk would count as finished, and begin anew

/** Where a talk goes on that was left before its end. */
export function findResume({ videoId, autoPlay, startSec, playlist }: StartOptions): Resume | undefined {
  if (!isNumber(videoId)) return undefined;
  // A given start wins over the stored progress and is turned into a share of the first playlist
  // item's length: 30 of 600 seconds is 0.05. Starting at 600 would be 1 and is capped at 0.98. An
  // unknown length divides by 0, and for a positive start the resulting Infinity is capped
  // likewise.
  const progress =
    startSec === undefined
      ? useVideosProgressStore.getState().progress[String(videoId)]
      : Math.min(startSec / (playlist?.[0]?.duration ?? 0), LATEST_START);
  // timeSec holds the exact seconds when a start was given. Otherwise it is undefined and the
  // place has to be worked out from the share once the length is known.
  return isResumable(progress) ? { videoId, progress, timeSec: startSec, autoPlay: Boolean(autoPlay) } : undefined;
}
