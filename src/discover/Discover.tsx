/*
 * Holds the chosen filters, the sort order and the state of the sheet for the screen on which
 * talks are looked for, while the typed words and their results live in the search store. The
 * filters go down to the bar, the archive and the sheet, and taps come back through callbacks that
 * change them here. Analytics hears of a typed text at once, but of the whole choice of filters
 * when the sheet closes. Two hooks stand beside the screen: one empties it when a route parameter
 * asks for that, the other repeats a failed search.
 */
import { type NavigationProp, type RouteProp, useNavigation, useRoute } from '@react-navigation/native';
import { useCallback, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSearchStore } from '@/account/stores/search';
import { Analytics } from '@/analytics/Analytics';
import { NavigationService } from '@/core/navigation/NavigationService';
import type { Screens } from '@/core/navigation/routes';
import type { SortOrder } from '@/data/queries/talkCatalogue';
import { useServiceQuery } from '@/data/queries/useServiceQuery';
import type { TextKey } from '@/i18n/textKeys';
import { Background } from '@/ui/navigation/Background';
import { useBackCloses } from '@/ui/navigation/useBackCloses';
import { ScreenTemplate } from '@/ui/ScreenTemplate';
import { discoveryContext, discoveryOf, reportDiscovery, reportTalkChoice } from './discoveryContext';
import { FilterBar } from './FilterBar';
import {
  type ActiveFilter,
  type FilterRow,
  type FilterType,
  toggleFilter,
  withoutFilter,
} from './filters/activeFilters';
import { FilterList, type SheetType } from './filters/FilterList';
import { Search } from './search/Search';
import { VideoArchive } from './VideoArchive';

/**
 * One array for the whole module: clearing a choice that is still this array sets the same
 * reference, which React takes as no change.
 */
const NO_FILTERS: readonly ActiveFilter[] = [];

const SHEET_TITLES = {
  topics: 'discover.topics.title',
  languages: 'discover.languages.title',
  duration: 'discover.duration.title',
  sortOrder: 'a11y.discover.sortOrder',
} as const satisfies Readonly<Record<SheetType, TextKey>>;

/**
 * Whatever is neither a topic nor a language is logged as a duration, so a further filter type
 * needs a branch of its own here.
 */
function reportFilter(type: FilterType, { label }: FilterRow): void {
  if (type === 'topics') void Analytics.logEvent('topic_selection', { topic: label });
  else if (type === 'languages') void Analytics.logEvent('language_selection', { language: label });
  else void Analytics.logEvent('duration_selection', { duration: label });
}

/** Where talks are looked for: by typing, or by narrowing down all that are on the device. */
export function Discover() {
  const results = useSearchStore((search) => search.results);
  const keywords = useSearchStore((search) => search.keywords);
  const isFinished = useSearchStore((search) => search.isFinished);
  const [activeFilters, setActiveFilters] = useState(NO_FILTERS);
  const [sortOrder, setSortOrder] = useState<SortOrder>('newest');
  // The type outlives the sheet's visibility: the list stays in it while it slides out.
  const [sheet, setSheet] = useState<{ readonly type?: SheetType; readonly visible: boolean }>({ visible: false });
  // An arrival clears the filters but leaves the sort order as it was. The count becomes the key
  // of the search below.
  const arrivals = useClearedArrivals(() => setActiveFilters(NO_FILTERS));

  const openSheet = useCallback((type: SheetType) => setSheet({ type, visible: true }), []);
  // The filters come as an argument, because a caller that has just set them still has the former
  // ones in its closure.
  const closeSheet = useCallback(
    (filters: readonly ActiveFilter[]) => {
      setSheet(({ type }) => ({ type, visible: false }));
      reportDiscovery(discoveryOf(filters, keywords), sortOrder);
    },
    [keywords, sortOrder],
  );
  // The header's button and the back gesture both end here, with the filters as they stand in
  // state.
  const finishChoice = useCallback(() => closeSheet(activeFilters), [closeSheet, activeFilters]);
  useBackCloses(sheet.visible, finishChoice);
  useSearchUntilAnswered();

  // An emptied field still reaches the store, but is neither logged nor reported. The report takes
  // the new text itself, since the keywords in this closure date from the last render.
  const search = (text: string) => {
    if (text) void Analytics.logEvent('search_input', { search_string: text });
    void useSearchStore.getState().keywordsSet(text);
    if (text) reportDiscovery(discoveryOf(activeFilters, text), sortOrder);
  };

  const chooseFilter = useCallback(
    (row: FilterRow) => {
      const { type } = sheet;
      // Sort rows come in through another callback, and without a type there is nothing to toggle.
      if (!type || type === 'sortOrder') return;
      const { filters, isAdded } = toggleFilter(activeFilters, type, row);
      // Taking a filter away is not logged as a selection.
      if (isAdded) reportFilter(type, row);
      setActiveFilters(filters);
      // A tap on a language ends the choice, even one that takes the language away. With Science
      // active and French tapped, the report carries both, though the state in this closure still
      // holds Science alone.
      if (type === 'languages') closeSheet(filters);
    },
    [sheet, activeFilters, closeSheet],
  );
  // The cast holds because the rows of the sort list have the sort orders as their values. The
  // sheet stays open, and the new order is reported when it closes.
  const chooseOrder = useCallback(({ value }: FilterRow) => setSortOrder(value as SortOrder), []);
  const removeFilter = useCallback(
    (filter: ActiveFilter) => setActiveFilters((filters) => withoutFilter(filters, filter)),
    [],
  );

  // Serves the search results and the archive alike, so a talk from either carries both the words
  // and the filters. The filters are copied one by one, which keeps the route's parameters apart
  // from the objects in state.
  const openTalk = useCallback(
    ({ id }: { readonly id: string }) => {
      const discovery = discoveryOf(activeFilters, keywords);
      reportTalkChoice(discovery, sortOrder);
      NavigationService.navigateToVideo(id, {
        sourceContext: discoveryContext(discovery),
        searchKeywords: keywords,
        activeFilters: activeFilters.map((filter) => ({ ...filter })),
        languageFilter: discovery.languages,
        startPlaying: false,
      });
    },
    [activeFilters, keywords, sortOrder],
  );

  return (
    <View style={styles.screen}>
      <Background isBehind={sheet.visible}>
        <ScreenTemplate testID="DiscoverScreen" forceSafeAreaTop>
          <Search
            key={arrivals}
            results={results}
            isFinished={isFinished}
            keywords={keywords}
            onChangeText={search}
            onPressSearchResult={openTalk}
          >
            <FilterBar activeFilters={activeFilters} onOpen={openSheet} onRemove={removeFilter} />
            <View style={styles.archive}>
              <VideoArchive activeFilters={activeFilters} activeSortOrder={sortOrder} onPress={openTalk} />
            </View>
          </Search>
        </ScreenTemplate>
      </Background>
      <FilterList
        headerTitle={sheet.type ? SHEET_TITLES[sheet.type] : SHEET_TITLES.topics}
        filterType={sheet.type}
        activeFilters={activeFilters}
        activeSortOrder={sortOrder}
        visible={sheet.visible}
        onPressDone={finishChoice}
        onPressItemFilter={chooseFilter}
        onPressItemSort={chooseOrder}
      />
    </View>
  );
}

/**
 * Whoever is sent here to look for something new finds an empty field and all talks. Counts such arrivals: at each, the
 * field begins anew.
 */
function useClearedArrivals(onArrival: () => void): number {
  const navigation = useNavigation<NavigationProp<Screens, 'DiscoverScreen'>>();
  // Absent parameters and a flag already set back both count as no request.
  const isCleared = useRoute<RouteProp<Screens, 'DiscoverScreen'>>().params?.clearSearch === true;
  const [arrivals, setArrivals] = useState(0);
  // The caller passes a new function at each render. Kept in a ref, the latest one can be called
  // without being a dependency that would run the effect again.
  const clear = useRef(onArrival);
  clear.current = onArrival;
  useEffect(() => {
    if (!isCleared) return;
    // Setting the flag back lets a later arrival with true count as a change. The run that this
    // causes ends at the check above.
    navigation.setParams({ clearSearch: false });
    void useSearchStore.getState().keywordsSet('');
    clear.current();
    // Going from 0 to 1 changes the key of the search, so React mounts it afresh and its local
    // state is gone.
    setArrivals((count) => count + 1);
  }, [isCleared, navigation]);
  return arrivals;
}

/** A search that failed is made again, as whatever a screen asks a service for. */
function useSearchUntilAnswered(): void {
  const keywords = useSearchStore((search) => search.keywords);
  const hasFailed = useSearchStore((search) => search.hasFailed);
  // Here the query serves to repeat a call, and its result is not read: answers reach the screen
  // through the store. It is enabled only while the store says that the search failed. With both
  // times at zero an earlier success is neither fresh nor kept, so the same words can be asked for
  // again after another failure.
  useServiceQuery(
    ['service', 'search', keywords],
    async () => {
      // An unanswered search comes back as a falsy value, and throwing is what makes it a failure
      // in the eyes of the query.
      if (!(await useSearchStore.getState().searchAgain())) throw new Error('The search was not answered');
      return true;
    },
    { enabled: hasFailed, staleTime: 0, gcTime: 0 },
  );
}

const styles = StyleSheet.create({
  // The sheet waits beside the page.
  screen: { flex: 1, overflow: 'hidden' },
  // Large text leaves little room: then the chosen filters give way.
  archive: { flex: 1, minHeight: '25%' },
});
