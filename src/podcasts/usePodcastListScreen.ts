/*
 * Ties the podcast grid to its tab and hides the status bar while the grid is scrolled down. Two
 * refs remember whether the bar should be hidden and whether the screen has focus; being refs,
 * they change without a render. Scrolling updates the first and the route's params, focus and blur
 * the second, and the bar itself follows scrolling only while the screen has focus.
 */
import { useNavigation } from '@react-navigation/native';
import { useCallback, useContext, useEffect, useRef } from 'react';
import type { FlatList } from 'react-native';
import { BOTTOM_TABS_SCREEN_NAMES } from '@/core/constants';
import { NavigationService } from '@/core/navigation/NavigationService';
import type { PodcastRecord } from '@/data/queries/podcasts';
import { systemBars } from '@/platform/systemBars';
import { TabPressContext } from '@/ui/navigation/TabPress';
import { useRouteOrNull } from '@/ui/theme';

/** Scrolled further than this, the covers have the whole screen. */
const STATUS_BAR_ROOM = 40;

const hideStatusBar = (hidden: boolean) => systemBars.setStatusBar({ hidden, animated: true });

/** The grid under the tab's press, and the status bar under the grid's scrolling. */
export function usePodcastListScreen() {
  const navigation = useNavigation();
  const routeKey = useRouteOrNull()?.key;
  const { registerScrollRef } = useContext(TabPressContext);
  const scrollRef = useRef<FlatList<PodcastRecord>>(null);
  const isHidden = useRef(false);
  const isFocused = useRef(true);

  useEffect(() => registerScrollRef(BOTTOM_TABS_SCREEN_NAMES.PODCASTS, scrollRef), [registerScrollRef]);

  const handleScroll = useCallback(
    (offsetY: number) => {
      // At exactly 40 the bar stays; a negative offset, as when the list is pulled down, shows it
      // too.
      const hidden = offsetY > STATUS_BAR_ROOM;
      // Scroll events come in quick succession; only one that crosses the limit goes further.
      if (hidden === isHidden.current) return;
      isHidden.current = hidden;
      if (isFocused.current) hideStatusBar(hidden);
      // Set even without focus, so the key goes along to name this screen's route and not the one
      // in front.
      NavigationService.setParams({ statusBarHidden: hidden }, routeKey);
    },
    [routeKey],
  );

  useEffect(() => {
    hideStatusBar(false);
    const stopFocus = navigation.addListener('focus', () => {
      isFocused.current = true;
    });
    const stopBlur = navigation.addListener('blur', () => {
      isFocused.current = false;
      // A screen that hides the bar itself begins with it as it wants it.
      if (NavigationService.getCurrentRoute()?.params?.statusBarHidden !== true) hideStatusBar(false);
    });
    return () => {
      stopFocus();
      stopBlur();
    };
  }, [navigation]);

  return { scrollRef, handleScroll };
}
