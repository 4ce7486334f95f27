/*
 * Builds the settings navigator that the home, library and surprise stacks each nest as one page.
 * Those parents hide their header for it, so the headers seen here are this navigator's own. Each
 * mount keeps its own history of pages. Options are put together from small pieces, a back label,
 * a title and a back image, which the screens spread as they need.
 */
import { createStackNavigator, type StackNavigationOptions } from '@react-navigation/stack';
import { PODCAST_PAGE, TALK_PAGE } from '@/app/navigation/stacks/sharedPages';
import { NAV_ROUTES, type Screens } from '@/core/navigation/routes';
import { useTranslate } from '@/i18n/LocaleProvider';
import type { TextKey } from '@/i18n/textKeys';
import {
  UserNotificationNewOnVykConnected,
  UserNotificationPersonalizedRecommendationsWithSettings,
} from '@/notifications/Frequency';
import { UserNotifications } from '@/notifications/Preferences';
import { UserAboutVYK } from '@/settings/AboutScreen';
import { UserAppLanguageConnected } from '@/settings/AppLanguageScreen';
import { isDubbedBackfillAvailable, UserDubbedBackfillConnected } from '@/settings/BackfillScreen';
import { UserDeleteAccount } from '@/settings/DeleteAccountScreen';
import { UserFeedback } from '@/settings/FeedbackScreen';
import { UserTopicsWithSettings } from '@/settings/InterestsScreen';
import { UserLanguages } from '@/settings/LanguagesScreen';
import { UserSettingsWithNetwork } from '@/settings/MainScreen';
import { UserVideoResolutionWithSettings } from '@/settings/ResolutionScreen';
import { UserSubtitlesConnected } from '@/settings/SubtitleScreen';
import { pageLayout } from '@/ui/navigation/pageOnItsWay';
import { headerBackImageInset, useScreenOptions } from '@/ui/navigation/screenOptions';
import { ScreenTemplate } from '@/ui/ScreenTemplate';

const { STACK, SCREEN } = NAV_ROUTES.SETTINGS;
/**
 * Typed with the same constant that is passed as the id below, so the two have to change together.
 */
const Stack = createStackNavigator<Screens, typeof STACK>();

/** The settings, within whichever tab they were opened from. Talks and podcasts opened here lie above them. */
export function SettingsStack() {
  // The pieces below are built during render because their texts come from this hook.
  const t = useTranslate();
  const back = { headerBackTitle: t('user.settings') };
  /** The header shows no title: it names the page to the back button of the next one. */
  const page = (title: TextKey): StackNavigationOptions => ({ ...back, title: t(title) });
  // Spread after page() or back, it only adds the back image and leaves their keys alone. For the
  // subtitles page the result is headerBackTitle from 'user.settings', title from
  // 'subtitles.title' and this image. Pages that don't spread it keep whatever image the
  // navigator's screenOptions give.
  const inset = { headerBackImage: headerBackImageInset };
  // Shared by two route names that show the same component, SCREEN and UserSettingsScreen, so that
  // both look alike. It sets no headerBackTitle, since that label names the settings page itself.
  const main = { title: t('user.settings'), ...inset };
  // ScreenTemplate lies around the navigator, so there is one for the whole stack, not one for
  // each page. The backfill page is registered only when isDubbedBackfillAvailable is truthy;
  // otherwise this navigator has no route of that name to open.
  return (
    <ScreenTemplate testID="MyProfileContainer" name={STACK}>
      <Stack.Navigator
        screenLayout={pageLayout}
        id={STACK}
        initialRouteName={SCREEN}
        screenOptions={useScreenOptions()}
      >
        <Stack.Screen name={SCREEN} component={UserSettingsWithNetwork} options={main} />
        <Stack.Screen name="UserSettingsScreen" component={UserSettingsWithNetwork} options={main} />
        <Stack.Screen
          name="UserLanguagesScreen"
          component={UserLanguages}
          options={{ ...page('settings.languages'), ...inset }}
        />
        <Stack.Screen
          name="UserAppLanguageScreen"
          component={UserAppLanguageConnected}
          options={{ ...page('appLanguage.title'), ...inset }}
        />
        <Stack.Screen
          name="UserVideoResolutionScreen"
          component={UserVideoResolutionWithSettings}
          options={{ ...back, ...inset }}
        />
        <Stack.Screen
          name="UserSubtitleScreen"
          component={UserSubtitlesConnected}
          options={{ ...page('subtitles.title'), ...inset }}
        />
        <Stack.Screen
          name="UserNotificationsScreen"
          component={UserNotifications}
          options={page('settings.notifications')}
        />
        <Stack.Screen
          name="UserNotificationPersonalizedRecommendationsScreen"
          component={UserNotificationPersonalizedRecommendationsWithSettings}
        />
        <Stack.Screen name="UserNotificationNewOnVykScreen" component={UserNotificationNewOnVykConnected} />
        <Stack.Screen
          name="UserInterestsScreen"
          component={UserTopicsWithSettings}
          options={{ ...page('settings.yourInterests'), ...inset }}
        />
        <Stack.Screen name="UserFeedbackScreen" component={UserFeedback} options={back} />
        <Stack.Screen name="UserAboutVYKScreen" component={UserAboutVYK} options={page('about.headerTitle')} />
        <Stack.Screen
          name="UserDeleteAccount"
          component={UserDeleteAccount}
          options={page('settings.deleteMyAccount')}
        />
        {isDubbedBackfillAvailable && (
          <Stack.Screen
            name="UserDubbedBackfillScreen"
            component={UserDubbedBackfillConnected}
            options={{ ...back, title: 'Dubbed backfill' }}
          />
        )}
        <Stack.Screen {...TALK_PAGE} />
        <Stack.Screen {...PODCAST_PAGE} />
      </Stack.Navigator>
    </ScreenTemplate>
  );
}
