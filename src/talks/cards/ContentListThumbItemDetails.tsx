import { memo } from 'react';
import { StyleSheet } from 'react-native';
import { decodeHtmlEntities } from '@/ui/decodeHtmlEntities';
import { GUTTER_HORIZONTAL_SMALL } from '@/ui/metrics';
import { CardText } from './CardText';
import { type CardFields, isDownloading, shortenTitle } from './card';

interface Props extends Pick<CardFields, 'title' | 'sideBySide' | 'downloadProgress' | 'topics' | 'video'> {
  /** Below the picture, though not in a ribbon. */
  readonly isStacked?: boolean;
}

/** The text of a card: topic, title, and the line about the talk. */
export const ContentListThumbItemDetails = memo(function ContentListThumbItemDetails({
  title = '',
  sideBySide = false,
  isStacked = false,
  downloadProgress,
  topics,
  video,
}: Props) {
  const wholeTitle = String(decodeHtmlEntities(title));
  return (
    <CardText
      size="small"
      topic={topics?.[0]?.name}
      title={sideBySide ? wholeTitle : shortenTitle(wholeTitle)}
      video={video}
      style={[
        styles.column,
        sideBySide || isStacked ? styles.below : styles.beside,
        isDownloading(downloadProgress) && styles.receding,
      ]}
      testID="ContentThumb"
    />
  );
});

/** Between a picture and the text below it. */
export const BELOW_PICTURE = 9;

const styles = StyleSheet.create({
  column: { gap: 6 },
  below: { marginTop: BELOW_PICTURE, alignSelf: 'stretch' },
  beside: { flex: 1, marginStart: GUTTER_HORIZONTAL_SMALL },
  receding: { opacity: 0.4 },
});
