import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import type { VideoRecord } from '@/data/queries/videos';
import { inOwnDirection } from '@/i18n/inOwnDirection';
import { colors } from '@/ui/colors';
import { Typography } from '@/ui/Typography';
import { useRouteAppTheme } from '@/ui/theme';
import ViewCounter from './ViewCounter';

interface Props {
  readonly topic: string | undefined;
  /** Stands behind the topic. */
  readonly menu: ReactNode;
  readonly title: string;
  readonly video?: VideoRecord | null;
  readonly size: keyof typeof SIZES;
  readonly style: StyleProp<ViewStyle>;
  /** The parts are called after it: "Spotlight_Title". */
  readonly testID: string;
}

const SIZES = {
  large: { topic: { type: 'caption', weight: 'bold' }, title: 'h3' },
  small: { topic: { type: 'label2', weight: 'semibold' }, title: 'subHeader2' },
} as const;

/** The text of a talk's card: topic and menu, title, and the line about the talk. */
export function CardText({ topic, menu, title, video, size, style, testID }: Props) {
  const isLight = useRouteAppTheme() === 'light';
  const look = SIZES[size];
  return (
    <View style={style}>
      <View style={[styles.top, !topic && styles.menuOnly]}>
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
        {menu}
      </View>
      <Typography type={look.title} weight="semibold" testID={`${testID}_Title`}>
        {inOwnDirection(title)}
      </Typography>
      {video && <ViewCounter video={video} />}
    </View>
  );
}

const styles = StyleSheet.create({
  top: { flexDirection: 'row', justifyContent: 'space-between', alignItems: 'center' },
  menuOnly: { justifyContent: 'flex-end' },
  topic: { flexShrink: 1 },
});
