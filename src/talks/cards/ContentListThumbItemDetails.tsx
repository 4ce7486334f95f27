import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { ContentDropDown } from '@/talks/engagement/ContentDropDown';
import { inOwnDirection } from '../../i18n/inOwnDirection';
import { colors } from '../../ui/colors';
import { decodeHtmlEntities } from '../../ui/decodeHtmlEntities';
import { GUTTER_HORIZONTAL_SMALL } from '../../ui/metrics';
import { Typography } from '../../ui/Typography';
import { useRouteAppTheme } from '../../ui/theme';
import { type CardFields, isDownloading, shortenTitle } from './card';
import TalkViewCounter from './ViewCounter';

interface Props
  extends Pick<
    CardFields,
    'title' | 'sideBySide' | 'downloadProgress' | 'topics' | 'video' | 'listName' | 'engagementSourceContext'
  > {
  readonly isSwipeable?: boolean;
  readonly setIsOpenSwipeable?: (next: (isOpen: boolean) => boolean) => void;
}

/** The text of a card: topic and menu, title, and the line about the talk. */
export const ContentListThumbItemDetails = memo(function ContentListThumbItemDetails({
  title = '',
  sideBySide = false,
  downloadProgress,
  topics,
  video,
  isSwipeable = false,
  setIsOpenSwipeable,
  listName,
  engagementSourceContext,
}: Props) {
  const isLight = useRouteAppTheme() === 'light';
  const topic = topics?.[0]?.name;
  const wholeTitle = String(decodeHtmlEntities(title));
  return (
    <View
      style={[
        styles.column,
        sideBySide ? styles.below : styles.beside,
        isDownloading(downloadProgress) && styles.receding,
      ]}
    >
      <View style={[styles.top, !topic && styles.menuOnly]}>
        {topic && (
          <Typography
            type="label2"
            weight="semibold"
            color={isLight ? colors.brand.primary : colors.dark.tertiary}
            style={styles.topic}
            testID="ContentThumb_Topic"
          >
            {topic.toUpperCase()}
          </Typography>
        )}
        <ContentDropDown
          listName={listName}
          video={video}
          isSwipeable={isSwipeable}
          setIsOpenSwipeable={setIsOpenSwipeable}
          engagementSourceContext={engagementSourceContext}
        />
      </View>
      <Typography type="subHeader2" weight="semibold" testID="ContentThumb_Title">
        {inOwnDirection(sideBySide ? wholeTitle : shortenTitle(wholeTitle))}
      </Typography>
      {video && <TalkViewCounter video={video} />}
    </View>
  );
});

const styles = StyleSheet.create({
  column: { gap: 6 },
  below: { marginTop: 9 },
  beside: { flex: 1, marginStart: GUTTER_HORIZONTAL_SMALL },
  receding: { opacity: 0.4 },
  top: { flexDirection: 'row', justifyContent: 'space-between', alignItems: 'center' },
  menuOnly: { justifyContent: 'flex-end' },
  topic: { flexShrink: 1 },
});
