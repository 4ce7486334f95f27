import { memo } from 'react';
import { StyleSheet } from 'react-native';
import { ContentDropDown } from '@/talks/engagement/ContentDropDown';
import { decodeHtmlEntities } from '../../ui/decodeHtmlEntities';
import { GUTTER_HORIZONTAL_SMALL } from '../../ui/metrics';
import { CardText } from './CardText';
import { type CardFields, isDownloading, shortenTitle } from './card';

interface Props
  extends Pick<
    CardFields,
    'title' | 'sideBySide' | 'downloadProgress' | 'topics' | 'video' | 'listName' | 'engagementSourceContext'
  > {
  /** Below the picture, though not in a ribbon. */
  readonly isStacked?: boolean;
  readonly isSwipeable?: boolean;
  readonly setIsOpenSwipeable?: (next: (isOpen: boolean) => boolean) => void;
}

/** The text of a card: topic and menu, title, and the line about the talk. */
export const ContentListThumbItemDetails = memo(function ContentListThumbItemDetails({
  title = '',
  sideBySide = false,
  isStacked = false,
  downloadProgress,
  topics,
  video,
  isSwipeable = false,
  setIsOpenSwipeable,
  listName,
  engagementSourceContext,
}: Props) {
  const wholeTitle = String(decodeHtmlEntities(title));
  return (
    <CardText
      size="small"
      topic={topics?.[0]?.name}
      menu={
        <ContentDropDown
          listName={listName}
          video={video}
          isSwipeable={isSwipeable}
          setIsOpenSwipeable={setIsOpenSwipeable}
          engagementSourceContext={engagementSourceContext}
        />
      }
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

const styles = StyleSheet.create({
  column: { gap: 6 },
  below: { marginTop: 9, alignSelf: 'stretch' },
  beside: { flex: 1, marginStart: GUTTER_HORIZONTAL_SMALL },
  receding: { opacity: 0.4 },
});
