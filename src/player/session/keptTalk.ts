import { type DownloadState, useDownloadStore } from '@/account/stores/downloads';
import { getRuntimeStore, useRuntimeStore } from '@/core/stores/runtimeStore';
import { isLocalSource } from './dubbedAudio';
import { update } from './storeFields';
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
