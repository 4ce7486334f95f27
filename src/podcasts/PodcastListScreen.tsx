/*
 * Shows the podcasts as a grid of covers whose columns follow the width of the screen. The records
 * come from a query and pass through useHeldRows to the list; layOutCovers decides how many stand
 * side by side and how wide each is. A press on a cover leads to the podcast's page. The scroll
 * ref and handler come from usePodcastListScreen, so both must stay attached to the same list.
 */
import { useCallback } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { NavigationService } from '@/core/navigation/NavigationService';
import type { PodcastRecord } from '@/data/queries/podcasts';
import { useLocaleVersion, useTranslate } from '@/i18n/LocaleProvider';
import { useBottomContentPadding } from '@/ui/bottomCover';
import { GUTTER_HORIZONTAL, GUTTER_HORIZONTAL_SMALL, GUTTER_VERTICAL } from '@/ui/metrics';
import { useScreenDimensions } from '@/ui/navigation/navDimensions';
import { SteadyRoute } from '@/ui/navigation/SteadyRoute';
import { useHeldRows } from '@/ui/navigation/useHeldInSight';
import { SafeAreaView } from '@/ui/SafeAreaView';
import { useIsTablet } from '@/ui/tablet';
import { useSteadyTopInset } from '@/ui/useSteadyTopInset';
import { VykHeaderLogo } from '@/ui/VykHeaderLogo';
import { GRID_MAX_WIDTH, layOutCovers } from './coverGrid';
import { PodcastCover } from './PodcastCover';
import { usePodcasts } from './queries';
import { usePodcastListScreen } from './usePodcastListScreen';

const FRAME_MS = 16;
/**
 * One shared array, so that the rows keep their identity from render to render while there is no
 * data.
 */
const NONE: readonly PodcastRecord[] = [];
const idOf = ({ id }: PodcastRecord) => id;

/**
 * Kept outside the component, so that it is the same function each time and the memoised covers
 * aren't redrawn for it. The source context is "podcasts", the default of PodcastCover, as the
 * grid passes none.
 */
const openPodcast = (podcast: PodcastRecord, sourceContext: string) =>
  NavigationService.navigateToPodcast(podcast, { sourceContext });

/** All shows, the one with the newest episode first. */
export function PodcastListScreen() {
  const podcasts = useHeldRows(usePodcasts().data ?? NONE, idOf);
  const { scrollRef, handleScroll } = usePodcastListScreen();
  const isTablet = useIsTablet();
  // A change in the number of columns also changes the list's key: the list is then built anew and
  // its scroll offset starts over.
  const { columns, coverWidth } = layOutCovers(useScreenDimensions().width, isTablet);
  const bottomCover = useBottomContentPadding();
  // Goes to the list as extraData, since neither the records nor renderCover change with the
  // language.
  const localeVersion = useLocaleVersion();

  // A new function makes the list draw its cells again, so it changes only with the two values
  // that the cells are laid out by.
  const renderCover = useCallback(
    ({ item }: { readonly item: PodcastRecord }) => (
      <View
        style={{ width: coverWidth, paddingBottom: isTablet ? GUTTER_HORIZONTAL : GUTTER_HORIZONTAL_SMALL }}
        testID="PodcastsScreen_CoverWrapper"
      >
        <PodcastCover podcast={item} onPress={openPodcast} />
      </View>
    ),
    [coverWidth, isTablet],
  );

  // With several columns the list counts in rows, hence 6 / columns: two columns begin with 3
  // rows, three with 2, six covers either way.
  return (
    <SteadyRoute>
      <FlatList
        // A list can't change its number of columns.
        key={columns}
        ref={scrollRef}
        data={podcasts}
        numColumns={columns}
        renderItem={renderCover}
        keyExtractor={({ id }) => id}
        extraData={localeVersion}
        ListHeaderComponent={<Title />}
        onScroll={({ nativeEvent }) => handleScroll(nativeEvent.contentOffset.y)}
        scrollEventThrottle={FRAME_MS}
        showsVerticalScrollIndicator={false}
        columnWrapperStyle={styles.row}
        contentContainerStyle={[styles.content, isTablet && styles.column, { paddingBottom: bottomCover }]}
        initialNumToRender={6 / columns}
        maxToRenderPerBatch={2}
        windowSize={5}
        removeClippedSubviews
        testID="PodcastsScreen"
      />
    </SteadyRoute>
  );
}

/**
 * The inset is padding inside the list's header, so it scrolls away together with the title.
 */
function Title() {
  const t = useTranslate();
  const topInset = useSteadyTopInset();
  return (
    <SafeAreaView vertical="never" style={{ paddingTop: topInset }}>
      <View style={styles.title} testID="PodcastsScreen_Title">
        <VykHeaderLogo asText title={t('podcast.listScreen.title')} />
      </View>
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  content: { paddingHorizontal: GUTTER_HORIZONTAL },
  column: { width: '100%', maxWidth: GRID_MAX_WIDTH, alignSelf: 'center' },
  row: { gap: GUTTER_HORIZONTAL },
  title: { paddingVertical: GUTTER_VERTICAL },
});
