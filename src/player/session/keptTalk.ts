import { type DownloadState, useDownloadStore } from '@/account/stores/downloads';
import { getRuntimeStore, useRuntimeStore } from '@/core/stores/runtimeStore';
import { isLocalSource } from '../withinReach';
import { update } from './storeFields';
import { offerDownloadedSubtitles } from './subtitles';
import { findDownload } from './talk';
import type { VideoSession } from './types';

/** Keeps a waiting download in step with the local file server; returns the way to stop. */
export function followLocalServer(session: VideoSession): () => void {
  let serverUrl = useDownloadStore.getState().internalServerUrl;
  const playFromServer = ({ internalServerUrl }: DownloadState) => {
    const { source } = session.ui.getState();
    if (internalServerUrl && internalServerUrl !== serverUrl) {
      // Each return to the app brings a new server; what plays from the old one moves over.
      if (serverUrl && source?.startsWith(serverUrl)) session.pendingHlsLocalUri = source.slice(serverUrl.length);
      serverUrl = internalServerUrl;
    }
    const { pendingHlsLocalUri } = session;
    if (!internalServerUrl || !pendingHlsLocalUri) return;
    session.pendingHlsLocalUri = null;
    // A talk that was closed while it waited stays closed.
    if (source) session.ui.getState().setSource(internalServerUrl + pendingHlsLocalUri);
  };
  return useDownloadStore.subscribe(playFromServer);
}

/** The file of a talk that plays from its stream, where it has come meanwhile. */
export function findKeptFile({ ui }: VideoSession): string | undefined {
  const { source, videoData } = ui.getState();
  return (!isLocalSource(source) && findDownload(videoData?.videoId)?.uri) || undefined;
}

/** The same talk, from the file that `findKeptFile` has found. */
export function playFromFile(session: VideoSession, uri: string): void {
  const { videoData, selectedSubtitle } = session.ui.getState();
  offerDownloadedSubtitles(session, findDownload(videoData?.videoId), selectedSubtitle);
  update(session.ui, { videoData: videoData && { ...videoData, uri } });
  session.ui.getState().setSource(uri);
}

/** A talk whose download is removed while it plays goes on from its stream, as soon as there is a network. */
export function followRemoval(session: VideoSession): () => void {
  const playFromStream = () => {
    const { source, videoData, playlist, currentIndex } = session.ui.getState();
    const streamUri = playlist[currentIndex]?.mediaUrl;
    if (!streamUri || !isLocalSource(source) || findDownload(videoData?.videoId)) return;
    if (getRuntimeStore().isConnected === false) return;
    update(session.ui, { localTextTracks: [], videoData: { ...videoData, mediaType: 'video', uri: streamUri } });
    session.ui.getState().setSource(streamUri);
  };
  const stops = [useDownloadStore.subscribe(playFromStream), useRuntimeStore.subscribe(playFromStream)];
  return () => {
    for (const stop of stops) stop();
  };
}
