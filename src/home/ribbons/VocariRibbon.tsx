/*
 * Shows a random draw of dubbed talks and prepares the draw for the next start in the same query
 * cache. At the first render a draw left by an earlier start moves to the key that useVocariVideos
 * reads, and a new one is then made under the other key. The ribbon holds its list steady through
 * useHeldInSight, so a newer draw does not change the cards under the reader's eyes. Until a draw
 * is known, an invisible copy of the ribbon keeps its room.
 */
import { memo, useCallback, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { queryClient } from '@/data/queries/client';
import { useDatabaseQuery } from '@/data/queries/useDatabaseQuery';
import { findVocariVideos, type VideoRecord, type VocariVideo } from '@/data/queries/videos';
import { getHomePreparationState, subscribeHomePreparation } from '@/homeContent/homePreparation';
import { useAppLocale, useTranslate } from '@/i18n/LocaleProvider';
import { toAppUpperCase, withLocaleDirection } from '@/i18n/upperCase';
import { useObservable } from '@/platform/useObservable';
import { readCardsAhead } from '@/talks/queries';
import { colors } from '@/ui/colors';
import { KeptRoom } from '@/ui/KeptRoom';
import { GUTTER_HORIZONTAL, GUTTER_VERTICAL_SMALL } from '@/ui/metrics';
import { useHeldInSight, visits } from '@/ui/navigation/useHeldInSight';
import { Typography } from '@/ui/Typography';
import { RibbonList, ribbonStyles } from './Ribbon';

const MAX_TALKS = 20;
/**
 * One array for all renders: a new [] each time would look like a changed list to whatever
 * compares it.
 */
const NONE: readonly VocariVideo[] = [];

/**
 * For this many cards at the head of the next draw, the card data is read ahead.
 */
const SEEN_AT_START = 3;
/**
 * Taken once as the module loads; a draw dated before it was made by an earlier start.
 */
const THIS_START = Date.now();

/** Talks that can be heard in other languages, drawn at random and kept until the catalogue changes. */
export function useVocariVideos(limit = MAX_TALKS) {
  const { data, isLoading } = useDatabaseQuery(['vocariVideos', limit], (database) =>
    findVocariVideos(database, limit),
  );
  // An empty draw is known too; only a query without data yet leaves isKnown false.
  return { vocariVideos: data ?? NONE, isLoading, isKnown: data !== undefined };
}

/**
 * Home's first screen is kept for the next start, and this draw with it: so a start has talks to show at once, and other
 * ones than the last.
 */
function useDrawForNextStart(): void {
  // The third part keeps this draw apart from the shown one, whose key is ['vocariVideos', 20].
  const key = ['vocariVideos', MAX_TALKS, 'next start'];
  const locale = useAppLocale();
  // A state initializer runs during the first render, before the queries are read. In an effect,
  // the ribbon would first be drawn without these talks.
  useState(() => {
    const drawn = queryClient.getQueryState<VocariVideo[]>(key);
    // A draw made since THIS_START is meant for the next start. Without this check, mounting home
    // a second time would use it up now.
    if (!drawn?.data?.length || drawn.dataUpdatedAt >= THIS_START) return;
    // Must be the key of useVocariVideos with its default limit, or the ribbon would not find the
    // talks.
    queryClient.setQueryData(['vocariVideos', MAX_TALKS], drawn.data);
    // With the old draw gone, the query below has nothing to go by and draws again.
    queryClient.removeQueries({ queryKey: key });
  });
  // The result is not used here: the call is made to fill the cache, and the empty list of props
  // keeps its changes from rendering the ribbon.
  useDatabaseQuery(
    key,
    async (database) => {
      const talks = await findVocariVideos(database, MAX_TALKS);
      const seen = talks.slice(0, SEEN_AT_START).map(({ id }) => id);
      // Awaited before the talks are returned, so a draw enters the cache only once its first
      // cards have been read.
      await readCardsAhead(database, seen, locale);
      return talks;
    },
    { notifyOnChangeProps: [] },
  );
}

/**
 * Gives a plain boolean, which React can compare between reads; other changes of the preparation
 * state cause no render.
 */
const readRefreshing = () => getHomePreparationState().refreshing;
const isEmpty = (talks: readonly VocariVideo[]) => talks.length === 0;

interface VocariRibbonProps {
  readonly onPress: (video: VideoRecord, index: number, source: string) => void;
}

/** The ribbon of dubbed talks. */
export const VocariRibbon = memo(function VocariRibbon({ onPress }: VocariRibbonProps) {
  const t = useTranslate();
  // Has to stand before useVocariVideos, which then finds the moved draw at this same first
  // render.
  useDrawForNextStart();
  const { vocariVideos: newest, isKnown } = useVocariVideos();
  const isRefreshing = useSyncExternalStore(subscribeHomePreparation, readRefreshing, readRefreshing);
  const visit = useObservable(visits);
  // Whoever comes back from one of them finds the others that stood beside it; a pull brings other ones.
  const vocariVideos = useHeldInSight(newest, isEmpty, `${isRefreshing} ${visit}`, 'tab');
  // A fixed source, so that selections carry the same name in every language, unlike the
  // translated title.
  const open = useCallback(
    (video: VideoRecord, index: number) => onPress(video, index, 'ribbon-VYK-Vocari'),
    [onPress],
  );
  const title = t('vocari.ribbon.title');
  const badge = t('common.new');
  // Three cases: not known gives the invisible copy, known with talks the ribbon, and known
  // without talks nothing at all.
  return (
    <KeptRoom isKnown={isKnown} usualHeight={0}>
      {!isKnown && (
        // As high as the ribbon that is being read.
        <View aria-hidden style={[ribbonStyles.ribbon, styles.unknown]}>
          <Title title={title} badge={badge} />
          <RibbonList />
        </View>
      )}
      {vocariVideos.length > 0 && (
        <View role="group" accessibilityLabel={`${title}, ${badge}`} style={ribbonStyles.ribbon} testID="VocariRibbon">
          <Title title={title} badge={badge} />
          <RibbonList data={vocariVideos} showVocariBadge onPress={open} />
        </View>
      )}
    </KeptRoom>
  );
});

/**
 * Used by the invisible copy as well, so both have the same height for the same texts. The badge
 * comes before the title.
 */
function Title({ title, badge }: { readonly title: string; readonly badge: string }) {
  return (
    <View style={styles.titleRow} testID="VocariRibbon_TitleRow">
      <View style={styles.badge} testID="VocariRibbon_NewBadge">
        <Typography
          type="caption"
          weight="bold"
          color={colors.white1}
          style={styles.badgeText}
          testID="VocariRibbon_NewBadgeText"
        >
          {toAppUpperCase(badge)}
        </Typography>
      </View>
      <Typography
        type="label1"
        weight="bold"
        accessibilityRole="header"
        style={[ribbonStyles.heading, styles.title]}
        testID="VocariRibbon_Title"
      >
        {withLocaleDirection(toAppUpperCase(title))}
      </Typography>
    </View>
  );
}

/**
 * Opacity 0 keeps the place in the layout, which leaving the view out would not. The title may
 * shrink, so a long one wraps beside the badge instead of running out of the row.
 */
const styles = StyleSheet.create({
  unknown: { opacity: 0, pointerEvents: 'none' },
  titleRow: {
    flexDirection: 'row',
    alignItems: 'flex-start',
    minHeight: 37,
    paddingHorizontal: GUTTER_HORIZONTAL,
    paddingBottom: GUTTER_VERTICAL_SMALL,
  },
  badge: {
    marginTop: 1.1,
    marginEnd: 8,
    paddingHorizontal: 4,
    paddingVertical: 2,
    borderRadius: 2,
    backgroundColor: colors.brand.primary,
  },
  badgeText: { fontSize: 12, lineHeight: 16.8, letterSpacing: 0.15 },
  title: { flexShrink: 1 },
});
