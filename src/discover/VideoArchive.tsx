/*
 * Turns the filters and the sort order into a list of talk ids and shows them as cards, or a
 * notice when none are left. The choice, written out as text, ties the steps together: it goes to
 * the hooks that look after the rows and it is the key of the list. The list is also registered
 * with the tab bar's context under the search tab.
 */
import { useContext, useEffect, useMemo, useRef } from 'react';
import type { FlatList } from 'react-native';
import { BOTTOM_TABS_SCREEN_NAMES } from '@/core/constants';
import type { SortOrder } from '@/data/queries/talkCatalogue';
import type { VideoRecord } from '@/data/queries/videos';
import { VideoList } from '@/talks/cards/VideoList';
import { TabPressContext } from '@/ui/navigation/TabPress';
import { useRestWhenRowsMove } from '@/ui/navigation/useHeldInSight';
import { useHeldWhileCovered } from '@/ui/navigation/useHeldWhileCovered';
import type { ActiveFilter } from './filters/activeFilters';
import { SearchNoResults } from './search/SearchNoResults';
import { archiveQueryOf, useArchive } from './useArchive';

/**
 * One empty array for the module keeps the reference the same while there are no ids.
 */
const NONE: readonly string[] = [];

interface Props {
  readonly activeFilters: readonly ActiveFilter[];
  readonly activeSortOrder: SortOrder;
  readonly onPress: (talk: VideoRecord) => void;
}

/** Every talk on the device, as far as the filters let it through. */
export function VideoArchive({ activeFilters, activeSortOrder, onPress }: Props) {
  const { data, isLoading } = useArchive(activeFilters, activeSortOrder);
  // As text, equal choices compare equal even when the query object behind them is new.
  const asked = JSON.stringify(archiveQueryOf(activeFilters, activeSortOrder));
  const talkIds = useHeldWhileCovered(data, asked);
  useRestWhenRowsMove(talkIds ?? NONE, String, asked);
  const list = useRef<FlatList<string>>(null);
  const { registerScrollRef } = useContext(TabPressContext);
  // Whatever the registration returns becomes the cleanup of this effect.
  useEffect(() => registerScrollRef(BOTTOM_TABS_SCREEN_NAMES.SEARCH, list), [registerScrollRef]);

  // A render that changes none of the dependencies hands React the same element, so the list is
  // not rendered again on its account.
  const cards = useMemo(
    () => (
      <VideoList
        // Another choice begins at its top.
        key={asked}
        ref={list}
        data={talkIds}
        onPress={onPress}
        keepsPlace
        estimatedItemSize={76}
        testID="VideoArchive_List"
      />
    ),
    [talkIds, onPress, asked],
  );
  // This stands below the hooks, which must run in the same order at each render. Showing nothing
  // while loading keeps the notice of no results from appearing too early.
  if (isLoading) return null;
  return talkIds?.length ? cards : <SearchNoResults />;
}
