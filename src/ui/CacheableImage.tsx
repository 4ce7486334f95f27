import type { ReactNode } from 'react';
import { Animated, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { facts } from '@/platform/facts';
import { Picture } from '@/platform/picture';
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

export interface CacheableImageProps
  extends Omit<PictureProps, 'uri' | 'asset' | 'headers' | 'priority' | 'fit' | 'style' | 'onError'> {
  readonly source?: { readonly uri?: string | null } | null;
  /** Draws the children over the picture. */
  readonly isBackground?: boolean;
  readonly children?: ReactNode;
  readonly resizeMode?: keyof typeof FITS;
  /** Wins over `resizeMode`. */
  readonly contentFit?: PictureProps['fit'];
  /** May hold animated values. */
  readonly style?: StyleProp<ViewStyle> | Animated.WithAnimatedValue<StyleProp<ViewStyle>>;
  /** Called after a failure that was reported; those of a bad connection pass in silence. */
  readonly onError?: () => void;
}

const HEADERS = {
  'X-VYK-app-version': facts.facts.version,
  'X-VYK-build-number': facts.facts.buildNumber,
};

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
  if (!source) return null;

  const report = (message: unknown) => {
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
        {...props}
        uri={fromHttpToHttps(source.uri)}
        headers={HEADERS}
        priority="high"
        fit={fit}
        onError={report}
        style={StyleSheet.absoluteFill}
      />
      {isBackground && children}
    </Animated.View>
  );
}

const styles = StyleSheet.create({ box: { overflow: 'hidden' } });
