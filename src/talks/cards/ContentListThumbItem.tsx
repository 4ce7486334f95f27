/*
 * Draws one card, picture and text, with a menu laid over it when there is a video. Content and
 * menu are built once and handed to one of two wrappers, a plain touchable or a swipeable card.
 * The menu is not part of the content: it is positioned absolutely, from the same measures that
 * size the picture and the gap below it, so layout changes have to keep the two in step. State
 * here links the parts: the menu can open the swipeable card, and that card can report itself as
 * gone.
 */
import { type ReactNode, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import {
  GUTTER_HORIZONTAL,
  GUTTER_VERTICAL_SMALL,
  VIDEO_THUMB_LARGE_HEIGHT,
  VIDEO_THUMB_LARGE_WIDTH,
  VIDEO_THUMB_SMALL_HEIGHT,
  VIDEO_THUMB_SMALLER_HEIGHT,
  VIDEO_THUMB_SMALLER_WIDTH,
} from '@/ui/metrics';
import { Touchable } from '@/ui/Touchable';
import { useIsTablet } from '@/ui/tablet';
import { useIsCramped } from '@/ui/useIsCramped';
import { ContentDropDown, MENU_ROOM } from '../engagement/ContentDropDown';
import { BELOW_PICTURE, ContentListThumbItemDetails } from './ContentListThumbItemDetails';
import { ContentListThumbItemImage } from './ContentListThumbItemImage';
import { type CardFields, cardLabel, isDownloading } from './card';
import { FILTERS_ENUM } from './filters';
import { ContentListThumbItemSwipeable } from './SwipeableCard';

export interface ContentListThumbItemProps extends CardFields {
  /** Without it there is no card. */
  readonly contentId?: string;
  readonly onPress: (contentId: string, index: number, source: string) => void;
}

/** A card for anything that can be watched or heard. */
export function ContentListThumbItem(props: ContentListThumbItemProps) {
  const { contentId, swipeable = false, onPress, index, source = '', title, topics, video, listName } = props;
  // Set by the swipeable card through `setShrunk`, after which nothing is drawn. The flag belongs
  // to this mounted card, so one that is mounted anew starts out visible.
  const [isRemoved, setRemoved] = useState(false);
  // Kept here because two parts share it: the menu gets the setter, the swipeable card the value.
  const [isOpenSwipeable, setIsOpenSwipeable] = useState(false);
  const isTablet = useIsTablet();
  // On a tablet picture and text stay side by side, even when the text is very large.
  const isStacked = useIsCramped() && !isTablet;
  // This return has to stay below the hooks, since React needs the same hooks in the same order on
  // every render.
  if (!contentId || isRemoved) return null;

  // Callers can rely on a number and a string: a card without an index reports 0, one without a
  // source an empty string.
  const press = () => onPress(contentId, index ?? 0, source);
  const content = <ContentListThumbItemContent {...props} isStacked={isStacked} />;
  // The menu lies outside the content, so it needs its own fading to recede with the text during a
  // download.
  const menu = video && (
    <ContentDropDown
      listName={listName}
      video={video}
      title={title}
      isSwipeable={swipeable}
      setIsOpenSwipeable={setIsOpenSwipeable}
      engagementSourceContext={props.engagementSourceContext}
      style={StyleSheet.compose(menuPlace(props, isStacked), isDownloading(props.downloadProgress) && styles.receding)}
    />
  );
  if (!swipeable) {
    return (
      <ContentListThumbItemTouchable
        wrapperStyle={props.wrapperStyle}
        onPress={press}
        accessibilityLabel={cardLabel(props)}
        menu={menu}
        testID={`ContentThumb_${contentId}`}
      >
        {content}
      </ContentListThumbItemTouchable>
    );
  }
  // The button for removing is asked for in the `KEEP_LISTENING` list alone.
  return (
    <ContentListThumbItemSwipeable
      contentId={contentId}
      onPress={press}
      accessibilityLabel={cardLabel(props)}
      menu={menu}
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
  readonly menu?: ReactNode;
  readonly testID?: string;
  readonly children?: ReactNode;
}

export function ContentListThumbItemTouchable({
  wrapperStyle,
  menu,
  testID = 'ContentListThumbItemTouchable',
  ...props
}: TouchableProps) {
  // The menu comes after the touchable as its sibling, so it lies on top and takes its own
  // touches. Everything but the wrapper's style, its test name and the menu goes on to
  // `Touchable`, the children included.
  return (
    <View style={wrapperStyle} testID={testID}>
      <Touchable {...props} activeOpacity={PRESSED_OPACITY} />
      {menu}
    </View>
  );
}

/** A card answers the finger without vanishing under it. */
const PRESSED_OPACITY = 0.7;

interface ContentProps extends CardFields {
  /**
   * Decided by the parent and passed down, so that the layout and the menu's place follow the same
   * answer.
   */
  readonly isStacked: boolean;
}

/** Picture and text: one above the other in a ribbon, side by side in a list unless the text is very large. */
export function ContentListThumbItemContent(props: ContentProps) {
  const { sideBySide = false, smallThumb = false, isStacked } = props;
  // `stacked` has to come second: it overrides the direction of `rowCard` but leaves its paddings,
  // which the menu's place counts on.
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
        sideBySide={sideBySide}
        isStacked={isStacked}
      />
    </View>
  );
}

/** At the end of the text's first line. */
function menuPlace({ sideBySide, smallThumb }: CardFields, isStacked: boolean): ViewStyle {
  // In a ribbon the text is below the picture anyway, so `isStacked` plays no part there and the
  // thumbnail's size decides instead.
  if (!sideBySide) return isStacked ? styles.menuOfStacked : styles.menuOfRow;
  return smallThumb ? styles.menuOfSmall : styles.menuOfRibbon;
}

/**
 * Each menu's `top` adds up what lies above the text. For a stacked card that is the row's
 * padding, the picture's height and the gap of 9; a ribbon card has no padding, so the first term
 * falls away. In a ribbon `start` is the card's width less the menu's, which ends the menu level
 * with the picture even where the wrapper is wider.
 */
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
  menuOfRow: { position: 'absolute', top: GUTTER_VERTICAL_SMALL, end: GUTTER_HORIZONTAL },
  menuOfStacked: {
    position: 'absolute',
    top: GUTTER_VERTICAL_SMALL + VIDEO_THUMB_SMALL_HEIGHT + BELOW_PICTURE,
    end: GUTTER_HORIZONTAL,
  },
  menuOfRibbon: {
    position: 'absolute',
    top: VIDEO_THUMB_LARGE_HEIGHT + BELOW_PICTURE,
    start: VIDEO_THUMB_LARGE_WIDTH - MENU_ROOM.width,
  },
  menuOfSmall: {
    position: 'absolute',
    top: VIDEO_THUMB_SMALLER_HEIGHT + BELOW_PICTURE,
    start: VIDEO_THUMB_SMALLER_WIDTH - MENU_ROOM.width,
  },
  receding: { opacity: 0.4 },
});
