import { useEffect, useRef } from 'react';
import { View } from 'react-native';
import type { AnimationView } from './types';

export const Animation = (({ source, isLooping = false, style, onFailure }) => {
  const box = useRef<View>(null);
  const failure = useRef(onFailure);
  failure.current = onFailure;

  useEffect(() => {
    let isGone = false;
    let stop = () => {};
    // The player is as large as a screen's code: the app doesn't wait for it.
    import('lottie-web/build/player/lottie_light.min')
      .then(({ default: player }) => {
        if (isGone || !box.current) return;
        const animation = player.loadAnimation({
          container: box.current as unknown as Element,
          renderer: 'svg',
          loop: isLooping,
          // The player writes into what it is given.
          animationData: structuredClone(source),
        });
        animation.addEventListener('data_failed', () => failure.current?.('unreadable animation'));
        stop = () => animation.destroy();
      })
      .catch((error: unknown) => failure.current?.(String(error)));
    return () => {
      isGone = true;
      stop();
    };
  }, [source, isLooping]);

  return <View ref={box} style={style} aria-hidden />;
}) satisfies AnimationView;
