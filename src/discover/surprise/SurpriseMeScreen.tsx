/*
 * Shows a single talk and lets somebody draw another. The talk is the one the route's id names, or
 * without an id one that a query has drawn; a drawn talk also stands in when the chosen one is
 * gone. The page settles which talk that is and hands it to the parts below it, which show its
 * picture, title and engagement bar and can open it in the player. The button draws the next talk
 * from the database, puts it into the query cache and navigates on with its id, so the choice
 * begins again from the route.
 */
import { type NavigationProp, type RouteProp, useNavigation, useRoute } from '@react-navigation/native';
import { useContext, useEffect, useRef } from 'react';
import { ActivityIndicator, ScrollView, StyleSheet, View } from 'react-native';
import { BOTTOM_TABS_SCREEN_NAMES } from '@/core/constants';
import { DEVICE_ORIENTATIONS } from '@/core/enums';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { NavigationService } from '@/core/navigation/NavigationService';
import type { Screens } from '@/core/navigation/routes';
import { toError } from '@/core/toError';
import { queryClient } from '@/data/queries/client';
import { useDatabase } from '@/data/queries/useDatabaseQuery';
import { surpriseMeVideo as drawTalk, type VideoRecord } from '@/data/queries/videos';
import { plimpFull, plimpFullTabletLandscape } from '@/data/services/imagePresets';
import { useVideoTranslation } from '@/data/wiring/videoTranslations';
import { inOwnDirection } from '@/i18n/inOwnDirection';
import { useTranslate } from '@/i18n/LocaleProvider';
import { layoutDirection } from '@/platform/layoutDirection';
import { PlayerPlayCircular } from '@/player/PlayerPlayCircular';
import { onImageError } from '@/player/VideoScreenPlayButton';
import { useDownloadProgressInformation, useSpeakersFromVideo, useVideo, videoQueryKey } from '@/talks/queries';
import { SurpriseMeButton, useSurpriseMeVideo } from '@/talks/surprise';
import { type TranslatedTalkProps, withTranslatedVideoFromRouteOrProp } from '@/talks/wrappers';
import { appStyles } from '@/ui/appStyles';
import { CacheableImage } from '@/ui/CacheableImage';
import { colors } from '@/ui/colors';
import { GearIcon } from '@/ui/icons';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { TabPressContext } from '@/ui/navigation/TabPress';
import { useHeldInSight } from '@/ui/navigation/useHeldInSight';
import { ScreenTemplate } from '@/ui/ScreenTemplate';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import { useIsTablet } from '@/ui/tablet';
import { useRouteAppTheme } from '@/ui/theme';
import { useOrientation } from '@/ui/useOrientation';
import { VykHeaderLogo } from '@/ui/VykHeaderLogo';
import { Chevron } from './panel/Chevron';
import { GradientOverlay } from './panel/GradientOverlay';
import { Spacer } from './panel/Separator';
import { SurpriseMeEngagementBar } from './panel/SurpriseMeEngagementBar';
import { SurprisemeVideoData } from './panel/SurprisemeVideoData';

type SurpriseRoute = RouteProp<Screens, 'SurpriseMeScreen'>;
type SurpriseNavigation = NavigationProp<Screens, 'SurpriseMeScreen'>;

/** The tab's first talk, drawn apart from the one that the surprise buttons have ready. */
export const useSurpriseMeInitialVideo = (): VideoRecord | undefined =>
  useSurpriseMeVideo(undefined, ['surpriseMeVideo']).surpriseMeVideo;

/**
 * Kept outside the component, so that the hook below gets the same function on each render.
 */
const isNothing = (video: VideoRecord | undefined) => video === undefined;

/** A talk that nobody looked for, and a button for the next one. */
export const SurpriseMeScreen = withTranslatedVideoFromRouteOrProp(function SurprisePage({
  video: asked,
  appLocale,
}: TranslatedTalkProps) {
  // The route may have no params at all: then there is no id, and the page counts as an inner one
  // without header or safe area.
  const { id, addSafeArea = false } = useRoute<SurpriseRoute>().params ?? {};
  const drawn = useSurpriseMeInitialVideo();
  const first = useHeldInSight(drawn, isNothing);
  // The route's id goes before the drawn talk. It stays undefined until the first draw has
  // arrived.
  const chosenId = id ?? first?.id;
  // Only null counts as gone. While the query has no answer its data is undefined, and treating
  // that as gone would swap the talk during loading.
  const isGone = useVideo(chosenId).data === null;
  const chosen = id === undefined ? first : asked;
  // Another one takes its place only when it has left the catalogue.
  const instead = first?.id === chosenId ? drawn : first;
  // Say the route asks for 7 and the held talk is 3: if 7 is gone, 3 is shown. Without an id 3
  // itself is the chosen one, so if it is gone the latest draw takes over. While the result is
  // undefined the loader shows.
  const video = isGone ? instead : chosen;
  const scroll = useRef<ScrollView>(null);
  const { registerScrollRef } = useContext(TabPressContext);
  // The ref itself is registered, not its present value, because no scroll view exists while the
  // loader shows. Pages without `addSafeArea` stay out, so they don't take over the tab's entry.
  useEffect(() => {
    if (addSafeArea) registerScrollRef(BOTTOM_TABS_SCREEN_NAMES.SURPRISE_ME, scroll);
  }, [addSafeArea, registerScrollRef]);
  useStaysInTab(addSafeArea);
  const drawNext = useDrawNext();

  return (
    <ScreenTemplate testID="SurpriseMeScreen" forceSafeAreaTop={addSafeArea}>
      {video ? (
        <ScrollView
          ref={scroll}
          overScrollMode="never"
          bounces={false}
          showsVerticalScrollIndicator={false}
          contentContainerStyle={styles.content}
        >
          {addSafeArea && <Header />}
          <Surprise video={video} appLocale={appLocale} onDrawNext={drawNext} />
        </ScrollView>
      ) : (
        <View style={appStyles.contentCenter}>
          <Loader />
        </View>
      )}
    </ScreenTemplate>
  );
});

/** As the first page of its tab it stays there, whatever the ways back. */
function useStaysInTab(isFirstOfTab: boolean): void {
  const navigation = useNavigation<SurpriseNavigation>();
  // The effect returns what `addListener` returns, the function that unsubscribes, so a page that
  // unmounts or stops being the first leaves no listener behind.
  useEffect(() => {
    if (!isFirstOfTab) return;
    return navigation.addListener('beforeRemove', (event) => {
      // Only these three actions are held back. Others, such as a RESET, still remove the page.
      if (['GO_BACK', 'POP', 'POP_TO_TOP'].includes(event.data.action.type)) event.preventDefault();
    });
  }, [isFirstOfTab, navigation]);
}

/**
 * Gives the button its handler. The handler deals with its own failures, because nobody waits for
 * its promise.
 */
function useDrawNext() {
  const database = useDatabase();
  const navigation = useNavigation<SurpriseNavigation>();
  return async () => {
    // Without a database a press does nothing.
    if (!database) return;
    try {
      const talk = await drawTalk(database);
      // Whoever has left meanwhile is not called back.
      if (!talk || !navigation.isFocused()) return;
      // The page finds it there and needs no loader.
      queryClient.setQueryData(videoQueryKey(talk.id), talk);
      NavigationService.navigateToSurpriseMe(talk.id, { sourceContext: 'SurpriseMe: [surprise-me]' });
    } catch (error) {
      // A failed draw is only logged: the present talk stays, and the button can be pressed again.
      ErrorTracker.logError(toError(error), {
        context: { screen: 'SurpriseMeScreen', action: 'fetchNewVideo' },
      });
    }
  };
}

function Loader() {
  const t = useTranslate();
  const color = useRouteAppTheme() === 'light' ? colors.black1 : colors.white1;
  return <ActivityIndicator size="large" color={color} accessibilityLabel={t('a11y.contentLoading')} />;
}

/**
 * Stands inside the scroll view and only on the tab's first page, so it scrolls away with the
 * talk.
 */
function Header() {
  const t = useTranslate();
  return (
    <View style={styles.header}>
      <VykHeaderLogo size={24} />
      <Touchable
        onPress={NavigationService.navigateToSettings}
        accessibilityLabel={t('settings.title')}
        hitSlop={10}
        style={styles.settings}
        testID="MyProfilePageButton"
      >
        <GearIcon size={24} />
      </Touchable>
    </View>
  );
}

interface SurpriseProps {
  readonly video: VideoRecord;
  readonly appLocale: string;
  /**
   * Typed as returning nothing although it is given an async function: its result is not awaited
   * here.
   */
  readonly onDrawNext: () => void;
}

/**
 * Both the picture and the details link open the same talk; they differ only in whether it starts
 * playing.
 */
function Surprise({ video, appLocale, onDrawNext }: SurpriseProps) {
  const t = useTranslate();
  const isTablet = useIsTablet();
  const isLight = useRouteAppTheme() === 'light';
  // With `||` an empty translation falls back to the talk's own title too, as does one that is not
  // loaded yet.
  const title = useVideoTranslation(video.id, appLocale).data?.title || video.title;
  // Only the first speaker is shown; undefined while they are being read or when there is none.
  const speaker = useSpeakersFromVideo(video.id).data?.[0];
  // Called while rendering, it returns the handler: `open(true)` navigates nowhere until the
  // press.
  const open = (startPlaying: boolean) => () =>
    NavigationService.navigateToVideo(video.id, { sourceContext: 'surpriseMe', startPlaying });
  // Points onward in the reading direction, so it turns to the left in a right-to-left layout.
  const Towards = layoutDirection.isRtl() ? Chevron.Left : Chevron.Right;
  return (
    <>
      <Poster video={video} onPress={open(true)} />
      <View style={styles.details}>
        <Typography type="h2" weight="normal" textAlign="center" accessibilityRole="header" testID="SurpriseMe_Title">
          {inOwnDirection(title)}
        </Typography>
        <SurprisemeVideoData speaker={speaker} video={video} />
        <Touchable onPress={open(false)} hitSlop={12} style={styles.link} testID="SurpriseMe_VideoDetails">
          <Typography type="body2" weight="light" numberOfLines={1} adjustsFontSizeToFit style={styles.linkText}>
            {t('surpriseMe.videoDetails')}
          </Typography>
          <Towards width={10} strokeWidth={2} color={isLight ? colors.black1 : colors.white1} />
        </Touchable>
      </View>
      <View style={styles.actions}>
        <SurpriseMeEngagementBar video={video} gatheredContent={isTablet} />
        <Spacer height={40} />
        <View style={styles.again}>
          <SurpriseMeButton
            cottonCandy
            isLarge
            sourceContext="SurpriseMe"
            onPress={onDrawNext}
            testID="SurpriseMe_SurpriseMeButton"
          />
        </View>
        <Spacer height={40} />
      </View>
    </>
  );
}

function Poster({ video, onPress }: { readonly video: VideoRecord; readonly onPress: () => void }) {
  const t = useTranslate();
  // Read on a line of its own: behind the `&&` below, the hook would be skipped on a phone, and
  // hooks must run in the same order on every render.
  const isLandscape = useOrientation() === DEVICE_ORIENTATIONS.LANDSCAPE;
  // Both must hold. On a landscape tablet 1180 wide, the 26:9 shape makes the picture about 408
  // high, where 16:9 would take 664 and push the title far down.
  const isWide = useIsTablet() && isLandscape;
  // A picture stored with the download goes before the one from the network. `||` passes over
  // empty addresses as well as absent ones.
  const picture = useDownloadProgressInformation(video.id)?.imageUrlLocal || video.imageUrl || '';
  return (
    <Touchable
      onPress={onPress}
      accessibilityLabel={t('a11y.surpriseMe.playVideo')}
      activeOpacity={0.8}
      testID="SurpriseMe_PlayVideo"
    >
      <CacheableImage
        isBackground
        source={{ uri: isWide ? plimpFullTabletLandscape(picture) : plimpFull(picture) }}
        onError={() => onImageError(new Error('SurpriseMeScreen::imageError'))}
        style={[styles.poster, isWide && styles.widePoster]}
      >
        {/* A browser would draw the bare drawing below the picture. */}
        <View>
          <PlayerPlayCircular />
        </View>
        <GradientOverlay />
      </CacheableImage>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  content: { paddingBottom: 20 },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: GUTTER_HORIZONTAL,
    paddingVertical: 10,
  },
  // Its target reaches to the edge, its drawing stays in line with the page.
  settings: { minWidth: 44, minHeight: 44, alignItems: 'flex-end', justifyContent: 'center' },
  poster: {
    width: '100%',
    aspectRatio: 16 / 9,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.black3, // until the picture is there
  },
  widePoster: { aspectRatio: 26 / 9 },
  details: { marginTop: 24, paddingHorizontal: GUTTER_HORIZONTAL * 2.25, alignItems: 'center', gap: 32 },
  link: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  linkText: { flexShrink: 1 },
  actions: { marginTop: 24, paddingHorizontal: GUTTER_HORIZONTAL },
  again: { width: '100%', maxWidth: 400, alignSelf: 'center' },
});
