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
  /** Called after a failure that was reported, once for each picture; those of a bad connection pass in silence. */
  readonly onError?: () => void;
}

/** Fetches a picture that will be shown in a moment. */
export function prepareImage(uri: string): void {
  const address = fromHttpToHttps(uri);
  if (address) preparePicture(address, appVersionHeaders);
}

/**
 * How often things may have got better since the app was started: the connection has come back, or the person has. They
 * may have signed in to a train's Wi-Fi meanwhile, which counts as a connection before that, too.
 */
let returns = 0;
useRuntimeStore.subscribe(({ isConnected, appState }, before) => {
  const isPersonBack = appState === 'active' && before.appState === 'background';
  if (isPersonBack || (isConnected === true && before.isConnected !== true)) returns += 1;
});

/** A picture that fails although there is a connection is loaded again after these; then it is taken for missing. */
const RESTS_MS = [2_000, 6_000, 20_000];

interface Attempt {
  readonly number: number;
  readonly uri: string | null | undefined;
  /** As it was when this attempt began. */
  readonly returns: number;
  /** Of this picture, since the last return. */
  readonly failures: number;
}

/** The number of the attempt to load a picture, and the way to ask for another one as soon as that can help. */
function useAttempt(uri: string | null | undefined) {
  const [attempt, setAttempt] = useState<Attempt>(() => ({ number: 0, uri, returns, failures: 0 }));
  const stopWaiting = useRef(() => {});
  // biome-ignore lint/correctness/useExhaustiveDependencies: what failed before another picture took its place is over
  useEffect(() => () => stopWaiting.current(), [uri]);
  const retryLater = useCallback(() => {
    stopWaiting.current();
    const failures = attempt.uri === uri ? attempt.failures : 0;
    const isReturned = () => returns !== attempt.returns;
    const retry = () => {
      stopWaiting.current();
      setAttempt({ number: attempt.number + 1, uri, returns, failures: isReturned() ? 0 : failures + 1 });
    };
    // It may have come back between the failure and the news of it.
    if (isReturned()) return retry();
    const rest = RESTS_MS[failures];
    const timer = rest === undefined ? undefined : setTimeout(retry, rest);
    const unsubscribe = useRuntimeStore.subscribe(() => isReturned() && retry());
    stopWaiting.current = () => {
      clearTimeout(timer);
      unsubscribe();
    };
  }, [attempt, uri]);
  return { attempt: attempt.number, retryLater };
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
  const { attempt, retryLater } = useAttempt(source?.uri);
  const reportedUri = useRef<string | null>(null);
  if (!source) return null;

  const report = (message: unknown) => {
    retryLater();
    if (typeof message !== 'string' || isExpectedPictureError(message)) return;
    if (source.uri && reportedUri.current === source.uri) return;
    reportedUri.current = source.uri ?? null;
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
