import { type ReactNode, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import {
  GUTTER_HORIZONTAL,
  GUTTER_VERTICAL_SMALL,
  VIDEO_THUMB_LARGE_WIDTH,
  VIDEO_THUMB_SMALLER_WIDTH,
} from '../../ui/metrics';
import { Touchable } from '../../ui/Touchable';
import { useFontScale } from '../../ui/useFontScale';
import { ContentListThumbItemDetails } from './ContentListThumbItemDetails';
import { ContentListThumbItemImage } from './ContentListThumbItemImage';
import { type CardFields, cardLabel } from './card';
import { FILTERS_ENUM } from './filters';
import { ContentListThumbItemSwipeable } from './SwipeableCard';

export interface ContentListThumbItemProps extends CardFields {
  /** Without it there is no card. */
  readonly contentId?: string;
  readonly onPress: (contentId: string, index: number, source: string) => void;
}

/** A card for anything that can be watched or heard. */
export function ContentListThumbItem(props: ContentListThumbItemProps) {
  const { contentId, swipeable = false, onPress, index, source = '', title, topics, listName } = props;
  const [isRemoved, setRemoved] = useState(false);
  const [isOpenSwipeable, setIsOpenSwipeable] = useState(false);
  if (!contentId || isRemoved) return null;

  const press = () => onPress(contentId, index ?? 0, source);
  const content = (
    <ContentListThumbItemContent {...props} isSwipeable={swipeable} setIsOpenSwipeable={setIsOpenSwipeable} />
  );
  if (!swipeable) {
    return (
      <ContentListThumbItemTouchable
        wrapperStyle={props.wrapperStyle}
        onPress={press}
        accessibilityLabel={cardLabel(props)}
        testID={`ContentThumb_${contentId}`}
      >
        {content}
      </ContentListThumbItemTouchable>
    );
  }
  return (
    <ContentListThumbItemSwipeable
      contentId={contentId}
      onPress={press}
      accessibilityLabel={cardLabel(props)}
      onSwipeAction={props.onSwipeAction}
      swipeLabel={props.swipeLabel}
      showRemoveButton={listName === FILTERS_ENUM.KEEP_LISTENING}
      isOpenSwipeable={isOpenSwipeable}
      setShrunk={setRemoved}
      index={index}
      hasTopics={Boolean(topics?.length)}
      title={title}
      smallThumb={props.smallThumb}
    >
      {content}
    </ContentListThumbItemSwipeable>
  );
}

interface TouchableProps {
  readonly wrapperStyle?: StyleProp<ViewStyle>;
  readonly onPress: () => void;
  readonly accessibilityLabel?: string;
  readonly testID?: string;
  readonly children?: ReactNode;
}

export function ContentListThumbItemTouchable({
  wrapperStyle,
  testID = 'ContentListThumbItemTouchable',
  ...props
}: TouchableProps) {
  return (
    <View style={wrapperStyle}>
      <Touchable {...props} testID={testID} activeOpacity={PRESSED_OPACITY} />
    </View>
  );
}

/** A card answers the finger without vanishing under it. */
const PRESSED_OPACITY = 0.7;

interface ContentProps extends CardFields {
  readonly isSwipeable?: boolean;
  readonly setIsOpenSwipeable?: (next: (isOpen: boolean) => boolean) => void;
}

/** From this text size on, words are too long for the room beside a picture. */
const LARGE_TEXT = 1.5;

/** Picture and text: one above the other in a ribbon, side by side in a list unless the text is very large. */
export function ContentListThumbItemContent(props: ContentProps) {
  const { sideBySide = false, smallThumb = false } = props;
  const isStacked = useFontScale() >= LARGE_TEXT;
  const row = [styles.rowCard, isStacked && styles.stacked];
  return (
    <View style={sideBySide ? [styles.ribbonCard, smallThumb && styles.smallCard] : row}>
      <ContentListThumbItemImage
        imageUrl={props.imageUrl}
        duration={props.duration}
        downloadSize={props.downloadSize}
        downloadProgress={props.downloadProgress}
        progress={props.progress}
        showVocariBadge={props.showVocariBadge}
        sideBySide={sideBySide}
        smallThumb={smallThumb}
      />
      <ContentListThumbItemDetails
        title={props.title}
        downloadProgress={props.downloadProgress}
        topics={props.topics}
        video={props.video}
        listName={props.listName}
        engagementSourceContext={props.engagementSourceContext}
        sideBySide={sideBySide}
        isStacked={isStacked}
        isSwipeable={props.isSwipeable}
        setIsOpenSwipeable={props.setIsOpenSwipeable}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  ribbonCard: { width: VIDEO_THUMB_LARGE_WIDTH },
  smallCard: { width: VIDEO_THUMB_SMALLER_WIDTH },
  rowCard: {
    flexDirection: 'row',
    alignItems: 'flex-start',
    paddingVertical: GUTTER_VERTICAL_SMALL,
    paddingHorizontal: GUTTER_HORIZONTAL,
  },
  stacked: { flexDirection: 'column' },
});
