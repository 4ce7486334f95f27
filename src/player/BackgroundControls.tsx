/*
 * Takes the device's media session while there is a source and gives it back when the source goes
 * or the component unmounts. One effect owns the session, a second one feeds it title, state and
 * times, and key presses reach the newest callbacks through a ref.
 */
import { useEffect, useRef } from 'react';
import { mediaSession } from '@/platform/mediaSession';
import type { MediaControls } from '@/platform/mediaSession/types';

interface Props {
  /** Without one there is nothing to control. */
  readonly source: string | null | undefined;
  readonly isPlaying: boolean;
  readonly videoData:
    | { readonly title?: string; readonly artist?: string; readonly thumbnailUrl?: string }
    | null
    | undefined;
  readonly positionMsLocal: number;
  readonly durationMs: number | null | undefined;
  readonly onPlay: () => void;
  readonly onPause: () => void;
  readonly onSeekBy: (seconds: number) => void;
}

/** Shows a player on the device's own media controls, and does what is pressed there. Draws nothing in the app. */
export function BackgroundControls(props: Props) {
  const { source, isPlaying, videoData, positionMsLocal, durationMs } = props;
  const latest = useRef(props);
  useEffect(() => {
    latest.current = props;
  });

  const controls = useRef<MediaControls>(undefined);
  // Only whether a source exists matters here: going from one address to another keeps the
  // session, while null or an empty string releases it.
  const hasSource = Boolean(source);
  useEffect(() => {
    if (!hasSource) return undefined;
    const taken = mediaSession.take({
      play: () => latest.current.onPlay(),
      pause: () => latest.current.onPause(),
      seekBy: (seconds) => latest.current.onSeekBy(seconds),
    });
    controls.current = taken;
    return () => taken.release();
  }, [hasSource]);

  const { title, artist, thumbnailUrl: imageUri } = videoData ?? {};
  useEffect(() => {
    // The session gets seconds: 90500 ms becomes 90.5, and an unknown length becomes 0. This
    // effect stands after the one that takes the session, so on the first pass the controls are
    // already there.
    const [positionSec, durationSec] = [positionMsLocal / 1000, (durationMs ?? 0) / 1000];
    if (hasSource) controls.current?.show({ title, artist, imageUri, isPlaying, positionSec, durationSec });
  }, [hasSource, title, artist, imageUri, isPlaying, positionMsLocal, durationMs]);
  return null;
}
