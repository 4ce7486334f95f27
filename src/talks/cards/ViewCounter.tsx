import { type ComponentType, memo, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import type { VideoRecord } from '@/data/queries/videos';
import { numberPrettier } from '@/i18n/format/numberPrettier';
import { useTimeAgo } from '@/i18n/format/useTimeAgo';
import { useTranslate } from '@/i18n/LocaleProvider';
import { formatNumber } from '@/i18n/locale';
import { updateVideoViews, useIsRoomKept, useVideoViewCount } from '@/talks/viewCount';
import { colors } from '@/ui/colors';
import { InfoMsg } from '@/ui/InfoMsg';
import { MAX_FONT_SCALE, Typography } from '@/ui/Typography';
import { useRouteAppTheme } from '@/ui/theme';
import { useFontScale } from '@/ui/useFontScale';

/** Counts up to this many say little about a talk and are left out. */
const FEW_VIEWS = 10_000;
/** As long as most counts that are shown. */
const USUAL_VIEWS = 1_000_000;

export interface ViewCounterProps {
  readonly video?: VideoRecord | null;
  readonly videoViewCount?: number | null;
  /** The views alone, in few characters. */
  readonly humanized?: boolean;
  /** Offers an explanation of the views. */
  readonly showInfoMsg?: boolean;
}

/** Views, speaker and age of a talk in one line. */
export function ViewCounter({ video, videoViewCount, humanized = false, showInfoMsg = false }: ViewCounterProps) {
  const t = useTranslate();
  const isLight = useRouteAppTheme() === 'light';
  const fontScale = useFontScale();
  useEffect(() => updateVideoViews(video?.id), [video]);

  const views = typeof videoViewCount === 'number' && videoViewCount > FEW_VIEWS ? videoViewCount : undefined;
  const age = useTimeAgo(video?.publishedTimestamp);
  const isRoomKept = useIsRoomKept(video?.id, videoViewCount);
  if (views === undefined && !age) return null;

  if (humanized) {
    return (
      <Typography
        type="caption"
        color={isLight ? colors.brand.primary : colors.dark.tertiary}
        testID="ViewCounter_Plays"
      >
        {views === undefined ? '' : `${numberPrettier(views)} ${t('videoScreen.views')}`}
      </Typography>
    );
  }

  const facts = [
    { name: 'Speaker', value: video?.speakerName },
    { name: 'Date', value: age },
  ];
  const partsWith = (count: number | undefined) =>
    [{ name: 'Plays', value: count && `${formatNumber(count)} ${t('videoScreen.views')}` }, ...facts].flatMap(
      ({ name, value }) => (value ? { name, value } : []),
    );
  const look = {
    color: isLight ? colors.light.tertiary : colors.dark.tertiary,
    separatorWidth: SEPARATOR_WIDTH * Math.min(Math.max(fontScale, 1), MAX_FONT_SCALE),
    isExplained: showInfoMsg,
  };
  return (
    <View style={styles.clip} testID="ViewCounter_Meta">
      {isRoomKept && views === undefined && (
        <View style={styles.unseen} aria-hidden importantForAccessibility="no-hide-descendants">
          <Line {...look} parts={partsWith(USUAL_VIEWS)} isRoom />
        </View>
      )}
      <View style={isRoomKept && views === undefined && styles.inRoom}>
        <Line {...look} parts={partsWith(views)} />
      </View>
    </View>
  );
}

interface LineProps extends Pick<PartProps, 'color' | 'separatorWidth' | 'isExplained' | 'isRoom'> {
  readonly parts: readonly Pick<PartProps, 'name' | 'value'>[];
}

const Line = ({ parts, isExplained, ...look }: LineProps) => (
  <View style={[styles.line, { marginStart: -look.separatorWidth }]}>
    {parts.map((part, index) => (
      <Part
        {...look}
        {...part}
        key={part.name}
        isFirst={index === 0}
        isExplained={isExplained && part.name === 'Plays'}
      />
    ))}
  </View>
);

interface PartProps {
  readonly name: string;
  readonly value: string;
  readonly color: string;
  readonly separatorWidth: number;
  readonly isFirst: boolean;
  readonly isExplained: boolean;
  /** Takes its room and is nothing else. */
  readonly isRoom?: boolean;
}

/** Drawn by itself: in a list the count of each talk comes in a moment after its card. */
const Part = memo(function Part({
  name,
  value,
  color,
  separatorWidth,
  isFirst,
  isExplained,
  isRoom = false,
}: PartProps) {
  return (
    <View style={[styles.part, isFirst && { paddingStart: separatorWidth }]}>
      {!isFirst && (
        <Typography
          type="caption"
          color={color}
          textAlign="center"
          style={[styles.separator, { width: separatorWidth }]}
          testID={isRoom ? undefined : 'ViewCounter_Separator'}
        >
          •
        </Typography>
      )}
      <Typography
        type="caption"
        color={color}
        style={name !== 'Plays' && styles.shrinking}
        testID={isRoom ? undefined : `ViewCounter_${name}`}
      >
        {value}
      </Typography>
      {isExplained && <View style={styles.explanation}>{isRoom || <InfoMsg />}</View>}
    </View>
  );
});

/** Gives a component the stored view count of its talk, as it changes. */
export function withVideoViewCount<P extends { readonly video?: VideoRecord | null }>(
  Wrapped: ComponentType<P & { readonly videoViewCount?: number | null }>,
): ComponentType<Omit<P, 'videoViewCount'>> {
  function WithVideoViewCount(props: Omit<P, 'videoViewCount'>) {
    const { video } = props as unknown as P;
    const { data } = useVideoViewCount(video?.id);
    return <Wrapped {...(props as unknown as P)} videoViewCount={data} />;
  }
  WithVideoViewCount.displayName = `withVideoViewCount(${Wrapped.displayName || Wrapped.name || 'Component'})`;
  return WithVideoViewCount;
}

export default memo(withVideoViewCount(ViewCounter));

/** The dot with 4 on either side. */
const SEPARATOR_WIDTH = 13;
const INFO_WIDTH = 16;

const styles = StyleSheet.create({
  // Each part brings its separator along and the line begins one separator early, so that a separator at the start of
  // a line falls outside and no line begins or ends with one. What hangs below a letter keeps its room.
  clip: { overflow: 'hidden', paddingVertical: 3, marginVertical: -3 },
  line: { flexDirection: 'row', flexWrap: 'wrap' },
  unseen: { opacity: 0, pointerEvents: 'none' },
  inRoom: { position: 'absolute', top: 3, start: 0, end: 0 },
  part: { flexDirection: 'row', maxWidth: '100%' },
  // A browser would let it give way to a long name, which then began outside of the line.
  separator: { flexShrink: 0 },
  explanation: { justifyContent: 'center', marginStart: 2, minWidth: INFO_WIDTH },
  shrinking: { flexShrink: 1 },
});
