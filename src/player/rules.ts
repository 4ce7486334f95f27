/** What the players of talks and episodes decide, apart from those that carry it out. */

import type { DownloadItem } from '@/account/stores/downloads';
import type { AppState } from '@/platform/appState/types';
import { PLAYER_MODE, type PlayerMode } from './playerMode';

/** From this position on a talk counts as watched; before it, leaving counts as having looked in (`hls/saving.ts`). */
export const PROGRESS_TRACKING_FLOOR_MS = 5_000;
export const SEEK_TOLERANCE_MS = 750; // a player lands on the next frame that it can decode, not on the time it was given
const SEEK_END_MARGIN_SEC = 0.5; // a seek to the very end would end the talk
/**
 * What was left from here on begins anew. Keep Watching, Keep Listening and analytics count up to 1 all the same: they tell
 * what was heard to its very end.
 */
const FINISHED = 0.99;
export const NEAR_END = 0.95;
/** So much good play past a failure, and the next one counts anew. */
export const FAILURE_STREAK_MS = 60_000;
/** What broke off for want of a network goes on by itself for so long: a long tunnel. Later nobody expects a voice any more. */
export const GOES_ON_MS = 900_000;
const STRETCH_MS = 10_000; // often enough to lose little when the app is killed, seldom enough for the storage

/** While something plays, its position is stored on entering each other one of these, also backwards. */
export const stretchOf = (positionMs: number): number => Math.floor(positionMs / STRETCH_MS);

export interface PlayerModeDecision {
  readonly mode: PlayerMode;
  /** The user is elsewhere than where the request would show the player. */
  readonly vetoed: boolean;
  readonly reason:
    | 'mini-always'
    | 'full-always'
    | 'route-unknown'
    | 'off-video-screen'
    | 'no-playing-video'
    | 'different-talk'
    | 'playing-talk-screen';
}

/** The talk's frame may show only on the page of the talk that plays; everywhere else the player shrinks into its bar. */
export function resolvePlayerModeRequest(request: {
  readonly requestedMode: PlayerMode;
  readonly route: { readonly name: string; readonly videoIdParam?: unknown } | null | undefined;
  readonly playingVideoId: string | number | null | undefined;
}): PlayerModeDecision {
  const { requestedMode, route, playingVideoId } = request;
  const grant = (mode: PlayerMode, reason: PlayerModeDecision['reason']) => ({ mode, vetoed: false, reason });
  const shrink = (reason: PlayerModeDecision['reason']) => ({ mode: PLAYER_MODE.MINI, vetoed: true, reason });
  if (requestedMode === PLAYER_MODE.MINI) return grant(PLAYER_MODE.MINI, 'mini-always');
  if (requestedMode === PLAYER_MODE.FULL) return grant(PLAYER_MODE.FULL, 'full-always');
  if (!route) return grant(PLAYER_MODE.NORMAL, 'route-unknown');
  if (route.name !== 'VideoScreen') return shrink('off-video-screen');
  if (playingVideoId === null || playingVideoId === undefined) return grant(PLAYER_MODE.NORMAL, 'no-playing-video');
  if (String(route.videoIdParam) !== String(playingVideoId)) return shrink('different-talk');
  return grant(PLAYER_MODE.NORMAL, 'playing-talk-screen');
}

export type AdvanceRouteSync = { readonly type: 'none' } | { readonly type: 'setParams'; readonly id: string };

/** When the next talk begins its page comes along, unless the user is on another page and the player in its bar. */
export function resolveAdvanceRouteSync(playerMode: PlayerMode, videoId: string): AdvanceRouteSync {
  return playerMode === PLAYER_MODE.MINI ? { type: 'none' } : { type: 'setParams', id: videoId };
}

export interface DownloadedSource {
  readonly download: DownloadItem;
  /** null while the talk waits for the local file server. */
  readonly uri: string | null;
  /** To be appended to the local server's address, once it has one. */
  readonly pendingHlsLocalUri: string | null;
  readonly thumbnailUrl?: string;
}

/** Where a talk kept on the device plays from; null for a talk that isn't, or not wholly. */
export function resolveDownloadedSource(
  videoId: string | number | null | undefined,
  downloads: Readonly<Record<string, DownloadItem>>,
  internalServerUrl: string | null,
): DownloadedSource | null {
  if (videoId === null || videoId === undefined || videoId === '') return null;
  const download = downloads[String(videoId)];
  const path = download?.videoLocalUri;
  if (download?.downloadProgress !== 1 || typeof path !== 'string' || !path) return null;
  const found = { download, ...(download.imageUrlLocal && { thumbnailUrl: download.imageUrlLocal }) };
  if (download.downloadType !== 'HLS') return { ...found, uri: path, pendingHlsLocalUri: null };
  if (internalServerUrl) return { ...found, uri: internalServerUrl + path, pendingHlsLocalUri: null };
  if (!download.absolutePath) return { ...found, uri: null, pendingHlsLocalUri: path };
  // The folder is the talk's own, which the path below the server's root begins with.
  const inFolder = path.slice(path.indexOf('/') + 1);
  return { ...found, uri: `${download.absolutePath}/${inFolder}`, pendingHlsLocalUri: null };
}

const isDuration = (duration: number | null | undefined): duration is number =>
  typeof duration === 'number' && Number.isFinite(duration) && duration > 0;

/** Where the seek bar was let go, in whole seconds. */
export function resolveSeekTargetSeconds(fraction: number, durationSec: number): number {
  return durationSec && Number.isFinite(durationSec) ? Math.floor(durationSec * fraction) : 0;
}

export function clampSeekSeconds(seconds: number, durationSec: number | null | undefined): number {
  const limit = isDuration(durationSec) ? durationSec - SEEK_END_MARGIN_SEC : Number.POSITIVE_INFINITY;
  return Math.max(0, Math.min(seconds, limit));
}

/** Whether a report still tells of the time before a seek that the player has yet to make. */
export function shouldRejectProgressWhileSeeking(
  positionMs: number,
  pendingSeekTargetMs: number | null | undefined,
  toleranceMs: number = SEEK_TOLERANCE_MS,
  seekOriginMs?: number | null,
): boolean {
  if (pendingSeekTargetMs === null || pendingSeekTargetMs === undefined) return false;
  if (Math.abs(positionMs - pendingSeekTargetMs) <= toleranceMs) return false;
  if (seekOriginMs === null || seekOriginMs === undefined || seekOriginMs === pendingSeekTargetMs) return true;
  const isPast =
    pendingSeekTargetMs > seekOriginMs ? positionMs >= pendingSeekTargetMs : positionMs <= pendingSeekTargetMs;
  return !isPast;
}

/** Only a talk that plays follows the user out of the app. */
export const shouldAutoEnterPictureInPicture = ({ isPlaying }: { readonly isPlaying: boolean }): boolean =>
  Boolean(isPlaying);

/** Android returns to a paused talk with a black picture, until a seek draws it again. */
export function shouldNudgeFrameOnForeground(state: {
  readonly nextAppState: AppState;
  readonly isAndroid: boolean;
  readonly isPlaying: boolean;
  readonly hasStartedPlayback: boolean;
}): boolean {
  return state.nextAppState === 'active' && state.isAndroid && !state.isPlaying && state.hasStartedPlayback;
}

/** Whether a stored fraction leads back into the talk; near its end the talk begins anew. */
export const isResumable = (fraction: unknown): fraction is number =>
  typeof fraction === 'number' && fraction > 0 && fraction < FINISHED;

export function canApplyResume(resume: {
  readonly didApply: boolean;
  readonly currentVideoId: unknown;
  readonly resumeVideoId: unknown;
  readonly durationMs: number | null | undefined;
  readonly progress: number;
}): boolean {
  const { didApply, currentVideoId, resumeVideoId, durationMs, progress } = resume;
  if (didApply || typeof currentVideoId !== 'number' || currentVideoId !== resumeVideoId) return false;
  return isDuration(durationMs) && isResumable(progress);
}

export function shouldFlushProgress(state: {
  readonly videoId: unknown;
  readonly positionMs: number;
  readonly durationMs: number | null | undefined;
}): boolean {
  return (
    Number.isFinite(state.videoId) && isDuration(state.durationMs) && state.positionMs >= PROGRESS_TRACKING_FLOOR_MS
  );
}
