import { type ReactNode, useDeferredValue, useMemo } from 'react';
import { useAppLocale, useTranslate } from '@/i18n/LocaleProvider';
import { SurpriseMeSection } from '@/talks/surprise';
import { SeparateParts } from '@/ui/ErrorBoundary';
import { CatalogueRibbons } from './ribbons/CatalogueRibbons';
import { HomeUserActivityRibbon } from './ribbons/HomeUserActivityRibbon';
import { Ribbon, type SelectVideo, userListRibbon } from './ribbons/Ribbon';
import { useHomeRibbonsExperiment } from './ribbons/useHomeRibbonsExperiment';
import { VocariRibbon } from './ribbons/VocariRibbon';
import { Spotlight } from './Spotlight';
import type { FrozenHomeData } from './useFrozenHomeData';

interface Props {
  readonly home: FrozenHomeData;
  readonly isFocused: boolean;
  /** Bears the spotlight's label; absent where the reader's language has no subtitled talks. */
  readonly languageToggle: ReactNode;
  readonly onSelectVideo: SelectVideo;
}

/**
 * What home consists of, from top to bottom. Dubbed talks stand at the top for those who read in another language than
 * English; whoever has an account meets the surprise before the newest talks, everyone else after them.
 */
export function HomeSections({ home: newest, isFocused, languageToggle, onSelectVideo }: Props) {
  // New content is worked out beside what the page has to do for the finger.
  const home = useDeferredValue(newest);
  const { spotlightContent, userRecommendedVideos, newestRibbon, isAuthenticated } = home;
  const isEnglish = useAppLocale().toLowerCase().startsWith('en');
  const { variant } = useHomeRibbonsExperiment();
  const t = useTranslate();
  const recommendationsTitle = t('home.moreRecommendations');
  const recommendations = useMemo(
    () => userListRibbon('user_recommendation_videos', recommendationsTitle),
    [recommendationsTitle],
  );
  // The first screen is there before the long rest is worked out.
  const isRestDrawn = useDeferredValue(true, false);
  // In other languages the dubbed talks come before the recommended ones: both wait, or one would push the other down.
  const areRecommendationsDrawn = isEnglish || isRestDrawn;
  const dubbedTalks = <VocariRibbon onPress={onSelectVideo} />;
  return (
    <SeparateParts>
      {spotlightContent.video && languageToggle}
      <Spotlight
        isFocused={isFocused}
        label={languageToggle ? '' : spotlightContent.label}
        video={spotlightContent.video}
        recommendationToken={spotlightContent.recommendationToken}
        onPress={onSelectVideo}
      />
      {!isEnglish && isRestDrawn && dubbedTalks}
      {userRecommendedVideos.length > 0 && areRecommendationsDrawn && (
        <Ribbon
          title={recommendationsTitle}
          identifier="more-recommendations"
          ribbon={recommendations}
          contents={userRecommendedVideos}
          skip={1}
          onPress={onSelectVideo}
        />
      )}
      {isRestDrawn && (
        <SeparateParts>
          {isAuthenticated && <SurpriseMeSection />}
          {isAuthenticated && isEnglish && dubbedTalks}
          {variant !== 'control' && <HomeUserActivityRibbon key={variant} type={variant} />}
          {newestRibbon && (
            <Ribbon
              title={home.newestRibbonLabel}
              identifier="newest"
              ribbon={newestRibbon}
              contents={home.videosFromNewest}
              skip={home.newestRibbonSkip}
              onPress={onSelectVideo}
            />
          )}
          {!isAuthenticated && <SurpriseMeSection />}
          {!isAuthenticated && isEnglish && dubbedTalks}
          <CatalogueRibbons home={home} onSelectVideo={onSelectVideo} />
        </SeparateParts>
      )}
    </SeparateParts>
  );
}
