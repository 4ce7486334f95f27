import { useState } from 'react';
import { AppRegistry, View } from 'react-native';
import { prepareVideo, VideoView } from '@/platform/videoView';
import type { PrepareVideo, VideoSource, VideoViewHandle, VideoViewProps } from '@/platform/videoView/types';

type Settings = Omit<Partial<VideoViewProps>, 'ref' | 'source'> & Partial<VideoSource>;

declare global {
  interface Window {
    video: VideoViewHandle;
    /** All reports so far, each as its name and its value. */
    reports: [name: string, value?: unknown][];
    setVideo(settings: Settings): void;
    prepareVideo: PrepareVideo;
  }
}
window.reports = [];
window.prepareVideo = prepareVideo;
const note =
  (name: string) =>
  (value?: unknown): void =>
    void window.reports.push(value === undefined ? [name] : [name, value]);

function VideoPage() {
  const [{ uri, sideLoadedTracks, ...settings }, setSettings] = useState<Settings>({});
  window.setVideo = (next) => setSettings((before) => ({ ...before, ...next }));
  return (
    <View style={{ flex: 1, backgroundColor: 'black' }}>
      {uri && (
        <VideoView
          ref={(handle) => {
            if (handle) window.video = handle;
          }}
          source={{ uri, sideLoadedTracks }}
          paused={false}
          style={{ aspectRatio: 16 / 9 }}
          testID="video"
          onLoadStart={note('loadStart')}
          onBuffer={note('buffer')}
          onLoad={note('load')}
          onReadyForDisplay={note('ready')}
          onProgress={note('progress')}
          onSeek={note('seek')}
          onEnd={note('end')}
          onQueueAdvanced={note('queueAdvanced')}
          onError={note('error')}
          onTextTracks={note('textTracks')}
          {...settings}
        />
      )}
    </View>
  );
}

AppRegistry.registerComponent('video', () => VideoPage);
AppRegistry.runApplication('video', { rootTag: document.getElementById('root') });
