import { useContext, useEffect, useLayoutEffect, useRef } from 'react';
import { type FlatList, View } from 'react-native';
import { homeColdPhases } from '@/analytics/timing/homeColdPhases';
import { homeEntryTiming } from '@/analytics/timing/homeEntryTiming';
import { BOTTOM_TABS_SCREEN_NAMES } from '@/core/constants';
import type { VideoRecord } from '@/data/queries/videos';
import { getHomePreparationState, setHomeVisible } from '@/homeContent/homePreparation';
import { useCleverTapState } from '@/notifications/state';
import { TabHeader } from '@/settings/TabHeader';
import { appStyles } from '@/ui/appStyles';
import { LoaderAnimation } from '@/ui/LoaderAnimation';
import { SteadyRoute } from '@/ui/navigation/SteadyRoute';
import { TabPressContext } from '@/ui/navigation/TabPress';
import { useHeldInSight } from '@/ui/navigation/useHeldInSight';
import { SafeAreaView } from '@/ui/SafeAreaView';
import { useSteadyTopInset } from '@/ui/useSteadyTopInset';
import { HomeSections } from './HomeSections';
import { NotificationBanner } from './NotificationBanner';
import { PullablePage } from './pull/PullablePage';
import { HomeLanguageToggle } from './subtitled/HomeLanguageToggle';
import { SubtitledTalksFeed } from './subtitled/SubtitledTalksFeed';
import { useSubtitledTalksFeed } from './subtitled/useSubtitledTalksFeed';
import { type FrozenHomeData, useFrozenHomeData } from './useFrozenHomeData';
import { useHomeScreenNavigation } from './useHomeScreenNavigation';
import { useLoginToHomeStop } from './useLoginToHomeStop';

const isNeverEmpty = () => false;
const AT_TOP = { nativeEvent: { contentOffset: { y: 0 } } };

/** The first page of the app. It draws what was prepared for this reader and reads no talks by itself. */
export function Home() {
  const home = useFrozenHomeData();
  const feed = useSubtitledTalksFeed();
  const { registerScrollRef } = useContext(TabPressContext);
  const { scrollRef, statusBarHidden, isFocused, handleScrollViewScroll, handleSelectVideo } =
    useHomeScreenNavigation();
  const feedRef = useRef<FlatList<VideoRecord>>(null);
  const topInset = useSteadyTopInset();
  const isInvitationOpen = useCleverTapState((state) => state.showNotificationBanner);
  // The row stands as long as there may be a switch in it, and doesn't go while one looks.
  const mayHaveToggle = feed.isActive || feed.hasSubtitledTalks !== false;
  const hasToggleRow = useHeldInSight(mayHaveToggle, isNeverEmpty, `${home.locale} ${feed.isActive}`);
  useSightOfHome(home, isFocused);

  // Each page begins at its top, whatever was scrolled before it: the feed, or home in another language.
  // biome-ignore lint/correctness/useExhaustiveDependencies: while home loads, its page is away.
  useEffect(() => {
    registerScrollRef(BOTTOM_TABS_SCREEN_NAMES.HOME, feed.isActive ? feedRef : scrollRef);
    handleScrollViewScroll(AT_TOP);
  }, [registerScrollRef, handleScrollViewScroll, feed.isActive, home.isHomeLoading, scrollRef]);

  if (home.isHomeLoading) {
    return (
      <View style={appStyles.contentCenter} testID="HomeLoadingState">
        <LoaderAnimation />
      </View>
    );
  }
  const isInvitationDue = isInvitationOpen && (feed.isActive ? !feed.isLoading : Boolean(home.newestRibbon));
  const languageToggle = hasToggleRow && (
    <HomeLanguageToggle
      label={home.spotlightContent.label}
      isOffered={feed.isActive || feed.hasSubtitledTalks === true}
      isTooltipAllowed={isFocused && !isInvitationDue}
    />
  );
  return (
    <SteadyRoute>
      {feed.isActive ? (
        <SafeAreaView
          vertical="never"
          style={[appStyles.screen, { paddingTop: topInset }]}
          testID="Home_FilteredContainer"
        >
          <SubtitledTalksFeed
            videos={feed.videos}
            isLoading={feed.isLoading}
            subtitleLanguage={feed.subtitleLanguage}
            onSelectVideo={handleSelectVideo}
            listRef={feedRef}
            ListHeaderComponent={
              <>
                <TabHeader />
                {languageToggle}
              </>
            }
          />
        </SafeAreaView>
      ) : (
        <PullablePage
          home={home}
          isFocused={isFocused}
          isInvitationOpen={isInvitationOpen}
          statusBarHidden={statusBarHidden}
          scrollRef={scrollRef}
          onScroll={handleScrollViewScroll}
        >
          <SafeAreaView vertical="never" style={{ paddingTop: topInset }}>
            <TabHeader />
            <HomeSections
              home={home}
              isFocused={isFocused}
              languageToggle={languageToggle}
              onSelectVideo={handleSelectVideo}
            />
          </SafeAreaView>
        </PullablePage>
      )}
      {isInvitationDue && <NotificationBanner isFocused={isFocused} />}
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
