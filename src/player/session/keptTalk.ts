import { type DownloadState, useDownloadStore } from '@/account/stores/downloads';
import { getRuntimeStore, useRuntimeStore } from '@/core/stores/runtimeStore';
import { isLocalSource } from './dubbedAudio';
import { update } from './storeFields';
import { findDownload } from './talk';
import type { VideoSession } from './types';

/** The same talk goes on from another address, at the same second. */
function moveTo(session: VideoSession, source: string): void {
  const { ui, progress } = session;
  const { videoData, isPlayingLocal, setSource } = ui.getState();
  const { positionMsLocal, durationMs } = progress.getState();
  const videoId = videoData?.videoId;
  if (videoId !== undefined && durationMs && positionMsLocal > 0)
    session.resume = {
      videoId,
      progress: positionMsLocal / durationMs,
      timeSec: positionMsLocal / 1000,
      autoPlay: isPlayingLocal,
    };
  setSource(source);
}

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
    if (source) moveTo(session, internalServerUrl + pendingHlsLocalUri);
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
    moveTo(session, streamUri);
  };
  const stops = [useDownloadStore.subscribe(playFromStream), useRuntimeStore.subscribe(playFromStream)];
  return () => {
    for (const stop of stops) stop();
  };
}
