/*
 * Draws a card's picture in a rounded box, with layers over it. Size, duration and watching
 * progress are children of the picture, so they fade with it during a download. The Vocari badge
 * and the download's progress are its siblings, drawn later, and keep their full strength on top.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { plimpThumb } from '@/data/services/imagePresets';
import { CacheableImage } from '@/ui/CacheableImage';
import { colors } from '@/ui/colors';
import {
  VIDEO_THUMB_LARGE_HEIGHT,
  VIDEO_THUMB_LARGE_WIDTH,
  VIDEO_THUMB_SMALL_HEIGHT,
  VIDEO_THUMB_SMALL_WIDTH,
  VIDEO_THUMB_SMALLER_HEIGHT,
  VIDEO_THUMB_SMALLER_WIDTH,
} from '@/ui/metrics';
import { VykVocariBadge } from '@/ui/Wordmark';
import { DownloadSize, Duration } from './badges';
import { type CardFields, isDownloading } from './card';
import { ContentThumbProgress, DownloadProgress } from './progress';

type Props = Pick<
  CardFields,
  | 'imageUrl'
  | 'duration'
  | 'downloadSize'
  | 'downloadProgress'
  | 'progress'
  | 'sideBySide'
  | 'smallThumb'
  | 'showVocariBadge'
>;

/** The picture of a card with all that is drawn on it. */
export const ContentListThumbItemImage = memo(function ContentListThumbItemImage({
  imageUrl,
  duration,
  downloadSize = '',
  downloadProgress = 0,
  progress,
  sideBySide = false,
  smallThumb = false,
  showVocariBadge = false,
}: Props) {
  // An address of nothing but spaces becomes an empty string and counts as missing, just like
  // undefined.
  const address = imageUrl?.trim();
  // Built ahead because it has two possible homes: the picture or, without an address, a plain
  // view of the same size.
  const badges = (
    <>
      <DownloadSize size={downloadSize} />
      <Duration duration={duration} />
      <ContentThumbProgress progress={progress} />
    </>
  );
  const picture = [styles.picture, isDownloading(downloadProgress) && styles.receding];
  // `smallThumb` wins over `sideBySide`: with both set the box is the smallest, with `sideBySide`
  // alone the large one, and with neither the small one of a list.
  return (
    <View
      style={[styles.box, smallThumb ? styles.smallest : sideBySide ? styles.large : styles.small]}
      testID="ContentThumb_Image"
    >
      {address ? (
        <CacheableImage isBackground source={{ uri: plimpThumb(address) }} style={picture}>
          {badges}
        </CacheableImage>
      ) : (
        <View style={picture}>{badges}</View>
      )}
      {showVocariBadge && (
        <View style={styles.vocari} testID="ContentThumb_VocariBadge">
          <VykVocariBadge />
        </View>
      )}
      <DownloadProgress progress={downloadProgress} />
    </View>
  );
});

/**
 * `overflow` clips the picture and its layers to the rounded corners. The box's own colour shows
 * where there is no picture, and through one that is fading. With `pointerEvents` off, a touch on
 * the Vocari badge goes through to what lies beneath.
 */
const styles = StyleSheet.create({
  box: { borderRadius: 3, overflow: 'hidden', backgroundColor: colors.black3_50p },
  large: { width: VIDEO_THUMB_LARGE_WIDTH, height: VIDEO_THUMB_LARGE_HEIGHT },
  small: { width: VIDEO_THUMB_SMALL_WIDTH, height: VIDEO_THUMB_SMALL_HEIGHT },
  smallest: { width: VIDEO_THUMB_SMALLER_WIDTH, height: VIDEO_THUMB_SMALLER_HEIGHT },
  picture: { width: '100%', height: '100%' },
  receding: { opacity: 0.4 },
  vocari: { position: 'absolute', top: 8, end: 8, pointerEvents: 'none' },
});
