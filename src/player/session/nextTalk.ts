/*
 * Moves a session on to the talk that follows. followNextTalk listens to the ui store, the
 * downloads and the app state, keeps the candidate behind currentIndex in session.following and
 * resolves its address ahead of time. watchNext, on request, and onNativeAutoAdvance, after the
 * device's player has moved, both hand a candidate to begin, which replaces the talk's state,
 * turns or holds the page and asks for a new queue. The queue changes the playlist, which produces
 * the next candidate through the same listener. Late answers are recognised by generation, source
 * or resolvedFor and dropped.
 */
import { type DownloadState, useDownloadStore } from '@/account/stores/downloads';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { NavigationService } from '@/core/navigation/NavigationService';
import { getLiveStoreDatabase } from '@/data/database/front';
import { resolveInitialDubbedUri } from '@/data/dubbing/initialStream';
import { appState } from '@/platform/appState';
import type { PlaylistItem } from '../playlistItem';
import { buildWatchNextQueue } from '../playlistItems';
import { NEAR_END, resolveAdvanceRouteSync, resolveDownloadedSource } from '../rules';
import { update } from './storeFields';
import { applyDownloadedSubtitles } from './subtitles';
import { findResume } from './talk';
import type { Candidate, Following, NextTalk, VideoSession } from './types';

/**
 * generation rises with each talk that begins, so an asynchronous answer can tell whether it is
 * outdated. played lists ids with the latest last.
 */
export const followNothing = (): Following => ({
  next: undefined,
  previous: undefined,
  played: [],
  resolvedFor: '',
  generation: 0,
  leftSource: undefined,
  heldPage: undefined,
});

const findDownload = (id: string, { downloads, internalServerUrl }: DownloadState = useDownloadStore.getState()) =>
  resolveDownloadedSource(id, downloads, internalServerUrl);

/**
 * Without an id or an address a talk cannot follow, so such an item counts as no candidate. The
 * item is kept beside the data because begin needs its metadata and puts it at the head of the new
 * playlist.
 */
function toCandidate(item: PlaylistItem | undefined): Candidate | undefined {
  if (!item?.mediaUrl || !item.id) return undefined;
  const { title, imageUrl, speakers, description, youtubeIdentifier } = item;
  return {
    data: {
      id: String(item.id),
      url: item.mediaUrl,
      title,
      thumbnailUrl: imageUrl,
      artist: speakers,
      description,
      youtubeIdentifier,
    },
    item,
  };
}

/**
 * The talks that were played come last, the latest at the very end. Talks are mostly related both ways: without this, the
 * same two would follow each other all evening.
 */
function putPlayedLast(queue: readonly PlaylistItem[], played: readonly string[]): readonly PlaylistItem[] {
  // Unplayed talks get -1 and sort first, keeping their order because the sort is stable. With
  // played 1, 3 and a queue of 3, 4, 1, 2 the turns are 1, -1, 0, -1, which gives 4, 2, 1, 3.
  const turnOf = ({ id }: PlaylistItem) => played.indexOf(String(id));
  return [...queue].sort((a, b) => turnOf(a) - turnOf(b));
}

export function createNextTalk(session: VideoSession): NextTalk {
  const { ui, progress, following } = session;
  return {
    nextVideoData: undefined,
    nextResolvedUri: undefined,

    async watchNext() {
      const { next } = following;
      if (!next) return;
      const { id, url } = next.data;
      const downloaded = findDownload(id);
      const { source: present } = ui.getState();
      progress.getState().setDurationMs(undefined);
      // The new talk's title and page appear before its address is known; the old source stays in
      // the store until the lookup ends.
      const generation = begin(session, next, false);
      // With a downloaded or already resolved address nothing is awaited, so nothing can intervene
      // and the check below is skipped.
      const known = downloaded?.uri || next.resolvedUri;
      const uri = known ?? (await resolveInitialDubbedUri(await getLiveStoreDatabase(), id, url));
      // Closed, or something else began meanwhile.
      if (!known && (generation !== following.generation || ui.getState().source !== present)) return;
      const { videoData } = ui.getState();
      // Set again although begin did so: during the lookup the old source was still loaded and may
      // have moved the position.
      progress.getState().setPositionMsLocal(0);
      // begin has stored the playlist's address in videoData, so a second write is needed only
      // when another one plays. Source and videoData change in one update, so listeners never see
      // them disagree.
      update(ui, { source: uri, ...(uri !== url && { videoData: videoData && { ...videoData, uri } }) });
    },

    onNativeAutoAdvance(uri) {
      const { playlist, videoData } = ui.getState();
      const plays = (candidate: Candidate | undefined) =>
        candidate && (candidate.data.url === uri || candidate.resolvedUri === uri);
      // The previous candidate is searched too, because the playlist may have moved on before the
      // player's report arrives. The playlist itself comes last and matches by original address
      // only.
      const found =
        [following.next, following.previous].find(plays) ??
        toCandidate(playlist.find(({ mediaUrl }) => mediaUrl === uri));
      if (!found) {
        ErrorTracker.logError('APP-2625 native advance to an unknown uri', { uri, playlistSize: playlist.length });
        return false;
      }
      // A repeated report for the talk that is already loaded must not begin it anew.
      if (found.data.id === String(videoData?.videoId)) return false;
      // The address that really plays replaces the candidate's own, so begin writes it into
      // videoData.
      begin(session, { ...found, data: { ...found.data, url: uri } }, true);
      update(ui, { source: uri });
      return true;
    },
  };
}

/** Everything but the address. `isPlaying` when the device's player has gone on already. */
function begin(session: VideoSession, { data, item }: Candidate, isPlaying: boolean): number {
  const { ui, progress, following, playlistContext } = session;
  const downloaded = findDownload(data.id);
  // Read before the update below replaces videoData; afterwards the id of the talk being left
  // would be gone.
  const pageId = String(ui.getState().videoData?.videoId);
  session.pendingHlsLocalUri = downloaded?.pendingHlsLocalUri ?? null;
  const left = findResume({ videoId: Number(data.id), autoPlay: true });
  // One that was left at its applause would be over at once.
  session.resume = left && left.progress < NEAR_END ? left : undefined;
  following.generation++;
  // Still the old source, since both callers set the new one after begin has returned.
  following.leftSource = ui.getState().source;
  // The talk being left moves to the end instead of appearing twice: with 1, 2, 3 played, leaving
  // 1 gives 2, 3, 1.
  following.played = [...following.played.filter((id) => id !== pageId), pageId];
  const { generation, played } = following;
  progress.getState().setPositionMsLocal(0);
  ui.getState().setIsSwitchingLanguage(false);
  update(ui, {
    playerMetadata: item.metadata,
    isPlayingLocal: true,
    videoData: {
      uri: data.url,
      mediaType: 'video',
      videoId: Number(data.id),
      title: data.title,
      thumbnailUrl: downloaded?.thumbnailUrl ?? data.thumbnailUrl,
      youtubeIdentifier: data.youtubeIdentifier,
      artist: data.artist,
      description: data.description,
    },
    playlist: [item],
    currentIndex: 0,
  });
  applyDownloadedSubtitles(session, downloaded);
  turnPage(session, pageId, data.id, isPlaying);
  // Until the queue arrives the playlist is just this talk, so there is no next one. An empty
  // queue leaves it that way, and a queue for a talk that has been left is ignored.
  void buildWatchNextQueue(data.id, playlistContext).then((queue) => {
    if (generation !== following.generation || queue.length === 0) return;
    update(ui, { playlist: [item, ...putPlayedLast(queue, played)] });
  });
  return generation;
}

/** The talk's page comes along; one that nobody sees, when the app returns. */
function turnPage({ ui, following }: VideoSession, from: string, id: string, isPlaying: boolean): void {
  const sync = resolveAdvanceRouteSync(ui.getState().playerMode, id);
  if (sync.type === 'none') return;
  // While a turn is held, the visible page is still the one the first turn started from. Going 1,
  // 2, 3 in the background must end as from 1 to 3, or the check in showInPage would fail on
  // return.
  const page = following.heldPage?.from ?? from;
  if (isPlaying || appState.current() === 'active') {
    following.heldPage = undefined;
    showInPage(page, sync.id, isPlaying);
  } else {
    following.heldPage = { from: page, to: sync.id };
  }
}

function showInPage(from: string, id: string, isNativeAutoAdvance: boolean): void {
  const route = NavigationService.getCurrentRoute();
  // Another page may have come in front meanwhile.
  if (route?.name !== 'VideoScreen' || String(route.params?.id) !== from) return;
  NavigationService.setParams({ id, isNativeAutoAdvance });
}

/** Keeps the next talk in step with the playlist, and its address with all that decides on it. */
export function followNextTalk(session: VideoSession): () => void {
  const { ui, following } = session;
  const stops = [
    ui.subscribe(({ playlist, currentIndex }, before) => {
      if (playlist !== before.playlist || currentIndex !== before.currentIndex) {
        // Runs inside the store's notification, so following.next is up to date as soon as a
        // playlist update returns. Past the end of the playlist it becomes undefined.
        const { next: known } = following;
        const next = toCandidate(playlist[currentIndex + 1]);
        const isSame = next?.data.id === known?.data.id && next?.data.url === known?.data.url;
        // The same talk behind another one: its address is known, but it was found in another way.
        following.next = next && isSame ? { ...next, resolvedUri: known?.resolvedUri } : next;
        if (!isSame) following.previous = known;
      }
      // Called on each ui change, whatever changed; resolveNext returns early while its inputs are
      // the same.
      void resolveNext(session);
    }),
    useDownloadStore.subscribe(() => void resolveNext(session)),
    appState.subscribe((state) => {
      const page = following.heldPage;
      if (state !== 'active' || !page) return;
      following.heldPage = undefined;
      showInPage(page.from, page.to, false);
    }),
  ];
  return () => {
    for (const stop of stops) stop();
  };
}

async function resolveNext({ ui, following, dubbing }: VideoSession): Promise<void> {
  const { next } = following;
  const downloadedUri = next && findDownload(next.data.id)?.uri;
  const { vocariEnabled, preferredLanguage } = dubbing.preference;
  const inputs = JSON.stringify([next?.data.id, next?.data.url, downloadedUri, vocariEnabled, preferredLanguage]);
  if (inputs === following.resolvedFor) return;
  // Must come before the update below, which notifies the ui listener and so calls this function
  // again at once. The equal inputs end that inner call.
  following.resolvedFor = inputs;
  // Forgets an address that was found under other inputs, such as another language, so watchNext
  // does not use it during the new lookup.
  if (next) next.resolvedUri = downloadedUri ?? undefined;
  update(ui, { nextVideoData: next?.data, nextResolvedUri: downloadedUri ?? undefined });
  if (!next || downloadedUri) return;
  const { id, url } = next.data;
  const uri = await resolveInitialDubbedUri(await getLiveStoreDatabase(), id, url, { adoptFirstOpen: false });
  // The candidate is read again because an equal one from a newer playlist may have replaced the
  // object held in next. The address has to go to the current object.
  if (inputs !== following.resolvedFor || !following.next) return;
  following.next.resolvedUri = uri;
  update(ui, { nextResolvedUri: uri });
}
