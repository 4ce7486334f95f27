import { useEffect, useState } from 'react';
import { AppRegistry } from 'react-native';
import { createVideoSession } from '@/player/session/createVideoSession';
import type { VideoPlayerUI } from '@/player/session/types';
import { pick, useVideoSession, VideoPlayerUIContext } from '@/player/videoPlayerContext';

declare global {
  interface Window {
    session: VideoPlayerUI;
    drawings: Record<string, number>;
  }
}
window.drawings = {};

function Reader({ name, selector }: { readonly name: string; readonly selector: (session: VideoPlayerUI) => unknown }) {
  useVideoSession(selector);
  useEffect(() => {
    window.drawings[name] = (window.drawings[name] ?? 0) + 1;
  });
  return null;
}

const readMode = (session: VideoPlayerUI) => session.playerMode;
const readSeveral = pick('source', 'videoData', 'playerMode');
const readPill = (session: VideoPlayerUI) => session.vocariPillFrame;

function SessionPage() {
  const [session] = useState(createVideoSession);
  window.session = session.ui.getState();
  return (
    <VideoPlayerUIContext.Provider value={session.ui}>
      <Reader name="mode" selector={readMode} />
      <Reader name="several" selector={readSeveral} />
      <Reader name="pill" selector={readPill} />
    </VideoPlayerUIContext.Provider>
  );
}

AppRegistry.registerComponent('session', () => SessionPage);
AppRegistry.runApplication('session', { rootTag: document.getElementById('root') });
