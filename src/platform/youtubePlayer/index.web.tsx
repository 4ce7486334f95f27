/*
 * Shows the YouTube player in an iframe and talks to it through window messages alone. Commands
 * and numbered questions go out through `tell`; states, rates, errors and answers come back to one
 * listener, which hands them to the newest callbacks or to the promise that waits. Nothing is sent
 * for `play` until the frame has reported that it is ready.
 */
import { useEffect, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react';
import type { YoutubeFrame as Contract, YoutubeState } from './types';

/** What the frame tells, and what it is told. */
type Message =
  | { readonly event: 'ready' }
  | { readonly event: 'state'; readonly value: YoutubeState }
  | { readonly event: 'rate'; readonly value: number }
  | { readonly event: 'error'; readonly value: string }
  | { readonly event: 'answer'; readonly question: number; readonly value: number };

/** The service worker does not reach frames of other origins, so the page's own server plays the service. */
const addressOf = (videoId: string, parameters: object) =>
  `/~youtube.vyk.example/embed/${videoId}?${new URLSearchParams(Object.entries(parameters))}`;

export const YoutubeFrame: Contract = (props) => {
  const { ref, videoId, title, width, height, play, initialPlayerParams } = props;
  const frame = useRef<HTMLIFrameElement>(null);
  const [isReady, setReady] = useState(false);
  const questions = useRef<((value: number) => void)[]>([]);
  // Built on the first render only. A later change of `videoId` or of the parameters leaves the
  // running frame as it is, so another video needs a fresh component.
  const [address] = useState(() => addressOf(videoId, initialPlayerParams));
  const latest = useRef(props);
  // Runs after every commit, because the listener below is added just once and would otherwise
  // keep calling the callbacks of the first render.
  useLayoutEffect(() => {
    latest.current = props;
  });
  const tell = (message: object) => frame.current?.contentWindow?.postMessage(message, location.origin);

  useEffect(() => {
    const take = ({ source, data }: MessageEvent<Message>) => {
      // Every frame and script can post to this window, so only messages from this very frame
      // count. With two players on a page, each hears its own.
      if (!frame.current || source !== frame.current.contentWindow) return;
      const { onReady, onChangeState, onPlaybackRateChange, onError } = latest.current;
      if (data.event === 'ready') {
        setReady(true);
        onReady();
      } else if (data.event === 'state') onChangeState(data.value);
      else if (data.event === 'rate') onPlaybackRateChange(data.value);
      else if (data.event === 'error') onError(data.value);
      else if (data.event === 'answer') questions.current[data.question]?.(data.value);
    };
    window.addEventListener('message', take);
    return () => window.removeEventListener('message', take);
  }, []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a wish is sent when it changes, and once to a new player.
  useEffect(() => {
    // Becoming ready triggers this too, so a frame that starts with `play` false is told to pause.
    if (isReady) tell({ command: play ? 'play' : 'pause' });
  }, [isReady, play]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: `tell` reads the frame when it is called.
  useImperativeHandle(ref, () => {
    const ask = (what: 'duration' | 'time') =>
      new Promise<number>((resolve) => {
        // `push` returns the new length, so the first question gets number 0 and the second 1.
        // Entries stay in the list, which keeps those numbers valid whatever order the answers
        // come in. If the frame is gone, the promise stays pending.
        tell({ ask: what, question: questions.current.push(resolve) - 1 });
      });
    return {
      seek: (timeSec) => tell({ command: 'seek', timeSec }),
      getDuration: () => ask('duration'),
      getCurrentTime: () => ask('time'),
    };
  }, []);

  return (
    <iframe
      ref={frame}
      src={address}
      title={title}
      width={width}
      height={height}
      allow="autoplay"
      style={{ border: 0, display: 'block' }}
      data-testid="Youtube_Frame"
    />
  );
};
