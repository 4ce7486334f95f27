import { useContext, useEffect, useLayoutEffect } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { homeColdPhases } from '@/analytics/timing/homeColdPhases';
import { homeEntryTiming } from '@/analytics/timing/homeEntryTiming';
import { appStyles } from '@/ui/appStyles';
import { useBottomContentPadding } from '@/ui/bottomCover';
import { LoaderAnimation } from '@/ui/LoaderAnimation';
import { SteadyRoute } from '@/ui/navigation/SteadyRoute';
import { TabPressContext } from '@/ui/navigation/TabPress';
import { SafeAreaView } from '@/ui/SafeAreaView';
import { useSteadyTopInset } from '@/ui/useSteadyTopInset';
import { getHomePreparationState, setHomeVisible } from '../homeContent/state';
import { HomeSections } from './HomeSections';
import { HomeHeader } from './header';
import { type FrozenHomeData, useFrozenHomeData } from './useFrozenHomeData';
import { useHomeScreenNavigation } from './useHomeScreenNavigation';
import { useLoginToHomeStop } from './useLoginToHomeStop';

const FRAME_MS = 16;

/** The first page of the app. It draws what was prepared for this reader and reads no talks by itself. */
export function Home() {
  const home = useFrozenHomeData();
  const { registerScrollRef } = useContext(TabPressContext);
  const { scrollRef, isFocused, handleScrollViewScroll, handleSelectVideo } =
    useHomeScreenNavigation(registerScrollRef);
  const bottomCover = useBottomContentPadding();
  const topInset = useSteadyTopInset();
  useSightOfHome(home, isFocused);

  if (home.isHomeLoading) {
    return (
      <View style={appStyles.contentCenter} testID="HomeLoadingState">
        <LoaderAnimation />
      </View>
    );
  }
  // not built yet: the feed of subtitled talks, which takes this page's place while its switch is on.
  return (
    <SteadyRoute>
      {/* not built yet: pulling the page down, which asks for newer content. */}
      <ScrollView
        ref={scrollRef}
        onScroll={handleScrollViewScroll}
        scrollEventThrottle={FRAME_MS}
        showsVerticalScrollIndicator={false}
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={[styles.content, { paddingBottom: bottomCover }]}
        testID="HomeScreen"
      >
        <SafeAreaView vertical="never" style={{ paddingTop: topInset }}>
          <HomeHeader />
          <HomeSections home={home} isFocused={isFocused} onSelectVideo={handleSelectVideo} />
        </SafeAreaView>
      </ScrollView>
      {/* not built yet: the offer of newer content, the hint at the switch, the invitation to notifications. */}
    </SteadyRoute>
  );
}

/** Tells everyone who waits for it when home is in front and when it has something to show. */
function useSightOfHome(home: FrozenHomeData, isFocused: boolean): void {
  const { identity, generation, isHomeLoading, newestRibbon } = home;
  const { video: spotlight } = home.spotlightContent;
  const hasContent = Boolean(spotlight || newestRibbon);
  useLoginToHomeStop({ isFocused, isHomeLoading, hasContent });

  // Before anything else can run: content that arrives now must already know that somebody looks.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another reader's home comes into sight anew.
  useLayoutEffect(() => {
    if (!isFocused) return;
    setHomeVisible(true);
    return () => setHomeVisible(false);
  }, [isFocused, identity, generation]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: other talks may come from another snapshot.
  useEffect(() => {
    if (isFocused) homeColdPhases.mark('home_focused');
    const isReady = !isHomeLoading && hasContent;
    if (isReady) {
      homeColdPhases.mark('home_content_ready');
      const state = getHomePreparationState();
      homeEntryTiming.annotateVisibleHomeCache(state.identity === identity ? state.snapshot?.appliedAt : undefined);
    }
    homeEntryTiming.setHomeFocused(isFocused);
    homeEntryTiming.setHomeContentReady(isReady);
    return () => homeEntryTiming.setHomeFocused(false);
  }, [isFocused, isHomeLoading, spotlight, newestRibbon]);
}

const styles = StyleSheet.create({ content: { flexGrow: 1 } });
