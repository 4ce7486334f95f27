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
    const fade = element.animate(
      { opacity: [opacity.current, to] },
      { delay: delayMs, duration: durationMs, fill: 'both' },
    );
    // The browser tells of an end with its next frame, which a busy page draws late.
    const timer = setTimeout(() => end.current(), delayMs + durationMs);
    return () => {
      clearTimeout(timer);
      opacity.current = Number(getComputedStyle(element).opacity);
      fade.cancel();
    };
  }, [to, durationMs, delayMs]);

  return <View {...props} ref={view} style={[style, { opacity: first }]} />;
}
