import { useImperativeHandle, useRef } from 'react';
import YoutubeIframe, { PLAYER_STATES, type YoutubeIframeRef } from 'react-native-youtube-iframe';
import { HOSTS } from '../hosts';
import type { YoutubeFrame as Contract, YoutubeState } from './types';

const STATES: Readonly<Record<string, YoutubeState>> = {
  [PLAYER_STATES.PLAYING]: 'playing',
  [PLAYER_STATES.PAUSED]: 'paused',
  [PLAYER_STATES.ENDED]: 'ended',
  [PLAYER_STATES.BUFFERING]: 'buffering',
};

/** Questions to a frame that is gone fail. */
function asked(player: YoutubeIframeRef | null): YoutubeIframeRef {
  if (!player) throw new Error('no YouTube player');
  return player;
}

export const YoutubeFrame: Contract = ({ ref, initialPlayerParams, title, ...props }) => {
  const player = useRef<YoutubeIframeRef>(null);
  useImperativeHandle(
    ref,
    () => ({
      seek: (timeSec) => player.current?.seekTo(timeSec, true),
      getDuration: async () => asked(player.current).getDuration(),
      getCurrentTime: async () => asked(player.current).getCurrentTime(),
    }),
    [],
  );
  return (
    <YoutubeIframe
      {...props}
      ref={player}
      // The page comes with the app, not from the package author's web space. YouTube refuses pages without an origin.
      useLocalHTML
      baseUrlOverride={HOSTS.www}
      // That page writes the colour into its script as it stands.
      initialPlayerParams={{ ...initialPlayerParams, color: `"${initialPlayerParams.color}"` }}
      allowWebViewZoom={false}
      webViewProps={{ accessibilityLabel: title }}
      onChangeState={(state: string) => props.onChangeState(STATES[state] ?? 'unstarted')}
      onPlaybackRateChange={(rate: string | number) => props.onPlaybackRateChange(Number(rate))}
    />
  );
};
