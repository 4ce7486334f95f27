/*
 * Lays out the text of a card from top to bottom: the topic in capitals, the title and, for a
 * video, the line with its views. `size` picks the typography from one table, while the route's
 * theme decides the topic's colour.
 */
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import type { VideoRecord } from '@/data/queries/videos';
import { inOwnDirection } from '@/i18n/inOwnDirection';
import { MENU_ROOM } from '@/talks/engagement/ContentDropDown';
import { colors } from '@/ui/colors';
import { Typography } from '@/ui/Typography';
import { useRouteAppTheme } from '@/ui/theme';
import ViewCounter from './ViewCounter';

interface Props {
  /**
   * Undefined leaves the topic out, but its row stays, and with a video still keeps the menu's
   * height.
   */
  readonly topic: string | undefined;
  readonly title: string;
  /** With one there is a menu behind the topic: the text leaves it its room. */
  readonly video?: VideoRecord | null;
  readonly size: keyof typeof SIZES;
  readonly style: StyleProp<ViewStyle>;
  /** The parts are called after it: "Spotlight_Title". */
  readonly testID: string;
}

/**
 * The keys are the sizes a caller may pass, since `Props` derives its type from them. The title's
 * weight is missing here because it is semibold in both.
 */
const SIZES = {
  large: { topic: { type: 'caption', weight: 'bold' }, title: 'h3' },
  small: { topic: { type: 'label2', weight: 'semibold' }, title: 'subHeader2' },
} as const;

/** The text of a talk's card: topic, title, and the line about the talk. */
export function CardText({ topic, title, video, size, style, testID }: Props) {
  const isLight = useRouteAppTheme() === 'light';
  const look = SIZES[size];
  return (
    <View style={style}>
      <View style={[styles.top, video && styles.besideMenu]}>
        {topic && (
          <Typography
            {...look.topic}
            color={isLight ? colors.brand.primary : colors.dark.tertiary}
            style={styles.topic}
            testID={`${testID}_Topic`}
          >
            {topic.toUpperCase()}
          </Typography>
        )}
      </View>
      <Typography type={look.title} weight="semibold" testID={`${testID}_Title`}>
        {inOwnDirection(title)}
      </Typography>
      {video && <ViewCounter video={video} />}
    </View>
  );
}

/**
 * `paddingEnd` keeps the menu's room free on the correct side in right-to-left layouts too.
 * Without `flexShrink` a long topic would keep its full width and run into that room.
 */
const styles = StyleSheet.create({
  top: { flexDirection: 'row', alignItems: 'center' },
  besideMenu: { minHeight: MENU_ROOM.height, paddingEnd: MENU_ROOM.width },
  topic: { flexShrink: 1 },
});
