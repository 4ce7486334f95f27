import { useEffect, useRef } from 'react';
import { Animated } from 'react-native';
import type { FadingProps } from './types';

export function Fading({ from, to, durationMs, delayMs = 0, onEnd, style, ...props }: FadingProps) {
  const opacity = useRef(new Animated.Value(from)).current;
  const end = useRef(onEnd);
  end.current = onEnd;

  useEffect(() => {
    const fade = Animated.timing(opacity, {
      toValue: to,
      delay: delayMs,
      duration: durationMs,
      useNativeDriver: true,
    });
    fade.start(({ finished }) => {
      if (finished) end.current();
    });
    return () => fade.stop();
  }, [opacity, to, durationMs, delayMs]);

  return <Animated.View {...props} style={[style, { opacity }]} />;
}
