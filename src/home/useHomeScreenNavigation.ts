/*
 * Turns home's scroll position into the state of the status bar, and a chosen talk into a
 * navigation to its video. The scroll handler notes on which side of the limit home stands, in a
 * ref and in React state. The focus listener reads the ref to put the bar right on the return.
 */
import { useIsFocused, useNavigation } from '@react-navigation/native';
import { useCallback, useEffect, useRef, useState } from 'react';
import type { NativeScrollEvent, ScrollView } from 'react-native';
import { NavigationService } from '@/core/navigation/NavigationService';
import { noteHomeTouched } from '@/homeContent/homePreparation';
import { systemBars } from '@/platform/systemBars';
import type { SelectVideo } from './ribbons/Ribbon';

/** Scrolled further than this, home has the whole screen. */
const STATUS_BAR_ROOM = 40;

interface ScrollEvent {
  readonly nativeEvent: { readonly contentOffset: Pick<NativeScrollEvent['contentOffset'], 'y'> };
}

const showStatusBar = (isShown: boolean) => systemBars.setStatusBar({ hidden: !isShown, animated: true });

/** How home scrolls, and where its talks lead. */
export function useHomeScreenNavigation() {
  const navigation = useNavigation();
  const isFocused = useIsFocused();
  const scrollRef = useRef<ScrollView>(null);
  const [statusBarHidden, setStatusBarHidden] = useState(false);
  // The same value as `statusBarHidden`, but readable in callbacks and listeners without making
  // them anew at each change.
  const isHidden = useRef(false);

  const handleScrollViewScroll = useCallback(
    ({ nativeEvent }: ScrollEvent) => {
      // Stands before the early return below, so a scroll of 10 counts as a touch although it
      // leaves the bar alone.
      if (nativeEvent.contentOffset.y > 0) noteHomeTouched();
      const hidden = nativeEvent.contentOffset.y > STATUS_BAR_ROOM;
      // Scroll events come in quick succession, and only a crossing of the limit goes on: at 40
      // the bar is still shown, at 41 it is hidden.
      if (hidden === isHidden.current) return;
      isHidden.current = hidden;
      setStatusBarHidden(hidden);
      // Behind another screen the bar is that screen's, and home's again on the return.
      if (navigation.isFocused()) showStatusBar(!hidden);
      const stack = navigation.getState();
      NavigationService.setParams({ statusBarHidden: hidden }, stack?.routes[stack.index]?.key);
    },
    [navigation],
  );

  useEffect(() => {
    const stopFocus = navigation.addListener('focus', () => showStatusBar(!isHidden.current));
    const stopBlur = navigation.addListener('blur', () => {
      // A screen that hides the bar itself begins with it; the others keep what they find.
      const params = NavigationService.getCurrentRoute()?.params;
      if (params && 'statusBarHidden' in params) showStatusBar(true);
    });
    return () => {
      stopFocus();
      stopBlur();
    };
  }, [navigation]);

  // A source of `homepage-translation-toggle` becomes `Home: [homepage-translation-toggle]`, and
  // none becomes `Home: []`. An absent or empty subtitle language leaves its parameter out
  // altogether.
  const handleSelectVideo: SelectVideo = useCallback((video, _index, source = '', initialSubtitleLanguageId) => {
    NavigationService.navigateToVideo(video.id, {
      sourceContext: `Home: [${source}]`,
      startPlaying: false,
      ...(initialSubtitleLanguageId && { initialSubtitleLanguageId }),
    });
  }, []);

  return { scrollRef, statusBarHidden, isFocused, handleScrollViewScroll, handleSelectVideo };
}
