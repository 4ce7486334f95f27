import { useEffect, useRef } from 'react';
import { View } from 'react-native';
import type { FadingProps } from './types';

export function Fading({ from, to, durationMs, delayMs = 0, onEnd, style, ...props }: FadingProps) {
  const view = useRef<View>(null);
  const opacity = useRef<number>(from);
  const first = useRef(from).current;
  const end = useRef(onEnd);
  end.current = onEnd;

  useEffect(() => {
    const element = view.current as unknown as HTMLElement;
    const fades = [
      element.animate({ opacity: [opacity.current, to] }, { delay: delayMs, duration: durationMs, fill: 'both' }),
      // What has faded away lets taps through at once, also while a busy page can't take it off yet.
      element.animate(
        { visibility: to === 0 ? 'hidden' : 'inherit' },
        { delay: delayMs + durationMs, fill: 'forwards' },
      ),
    ];
    // The browser tells of an end with its next frame, which a busy page draws late.
    const timer = setTimeout(() => end.current(), delayMs + durationMs);
    return () => {
      clearTimeout(timer);
      opacity.current = Number(getComputedStyle(element).opacity);
      for (const fade of fades) fade.cancel();
    };
  }, [to, durationMs, delayMs]);

  return <View {...props} ref={view} style={[style, { opacity: first }]} />;
}
