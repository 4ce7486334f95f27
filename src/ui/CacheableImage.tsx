import { type ReactNode, useCallback, useEffect, useRef, useState } from 'react';
import { Animated, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { appVersionHeaders } from '@/core/version';
import { Picture, preparePicture } from '@/platform/picture';
import type { PictureProps } from '@/platform/picture/types';
import { fromHttpToHttps } from './fromHttpToHttps';
import { isExpectedPictureError } from './pictureErrors';

export { fromHttpToHttps } from './fromHttpToHttps';

const FITS = {
  cover: 'cover',
  contain: 'contain',
  stretch: 'fill',
  center: 'scale-down',
  none: 'none',
  repeat: 'contain',
} as const satisfies Record<string, PictureProps['fit']>;

export interface CacheableImageProps extends Omit<PictureProps, 'uri' | 'headers' | 'priority' | 'fit' | 'onError'> {
  readonly source?: { readonly uri?: string | null } | null;
  /** Draws the children over the picture. */
  readonly isBackground?: boolean;
  readonly children?: ReactNode;
  readonly resizeMode?: keyof typeof FITS;
  /** Wins over `resizeMode`. */
  readonly contentFit?: PictureProps['fit'];
  /** May hold animated values. */
  readonly style?: StyleProp<ViewStyle> | Animated.WithAnimatedValue<StyleProp<ViewStyle>>;
  readonly testID?: string;
  /** Called after a failure that was reported; those of a bad connection pass in silence. */
  readonly onError?: () => void;
}

/** Fetches a picture that will be shown in a moment. */
export function prepareImage(uri: string): void {
  const address = fromHttpToHttps(uri);
  if (address) preparePicture(address, appVersionHeaders);
}

/** How often the connection has come back since the app was started. */
let returns = 0;
useRuntimeStore.subscribe(({ isConnected }, before) => {
  if (isConnected === true && before.isConnected !== true) returns += 1;
});

/** The number of the attempt to load a picture, and the way to ask for another one as soon as that can help. */
function useAttempt() {
  const [attempt, setAttempt] = useState(() => returns);
  const stopWaiting = useRef(() => {});
  useEffect(() => () => stopWaiting.current(), []);
  const retryOnceConnected = useCallback(() => {
    stopWaiting.current();
    // It may have come back between the failure and the news of it.
    if (returns !== attempt) return setAttempt(returns);
    stopWaiting.current = useRuntimeStore.subscribe(() => {
      if (returns === attempt) return;
      stopWaiting.current();
      setAttempt(returns);
    });
  }, [attempt]);
  return { attempt, retryOnceConnected };
}

/** Every picture that comes from the network or from a download. */
export function CacheableImage({
  source,
  isBackground = false,
  children,
  style,
  resizeMode,
  contentFit,
  testID,
  onError,
  ...props
}: CacheableImageProps) {
  const { attempt, retryOnceConnected } = useAttempt();
  if (!source) return null;

  const report = (message: unknown) => {
    retryOnceConnected();
    if (typeof message !== 'string' || isExpectedPictureError(message)) return;
    ErrorTracker.logError(new Error(message), {
      context: { component: 'CacheableImage' },
      params: { errorMessage: message, sourceProp: source, sourceState: source, failedToLoad: true },
    });
    onError?.();
  };

  const fit = (!isBackground && contentFit) || (resizeMode && FITS[resizeMode]) || (isBackground ? 'cover' : 'contain');
  return (
    <Animated.View style={[styles.box, style]} testID={testID || 'CacheableImage'}>
      <Picture
        key={attempt}
        {...props}
        uri={fromHttpToHttps(source.uri)}
        headers={appVersionHeaders}
        priority="high"
        fit={fit}
        onError={report}
      />
      {isBackground && children}
    </Animated.View>
  );
}

const styles = StyleSheet.create({ box: { overflow: 'hidden' } });
