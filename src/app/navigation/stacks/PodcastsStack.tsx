/*
 * Builds the podcast tab's stack, with the list at its root and a details page for each podcast
 * above it.
 */
import { createStackNavigator } from '@react-navigation/stack';
import { routeIds, type Screens } from '@/core/navigation/routes';
import { useTranslate } from '@/i18n/LocaleProvider';
import { PodcastDetailsScreen } from '@/podcasts/PodcastDetailsScreen';
import { PodcastListScreen } from '@/podcasts/PodcastListScreen';
import { pageLayout } from '@/ui/navigation/pageOnItsWay';
import { useScreenOptions } from '@/ui/navigation/screenOptions';

const Stack = createStackNavigator<Screens>();

/**
 * The details page is registered directly, not through PODCAST_PAGE, so it gets no default
 * contentDiscoveryPageType here and has only the params it is opened with. Its getId lets pages of
 * different podcasts be told apart under one route name.
 */
export function PodcastsStack() {
  const t = useTranslate();
  return (
    <Stack.Navigator screenLayout={pageLayout} initialRouteName="PodcastListScreen" screenOptions={useScreenOptions()}>
      <Stack.Screen
        name="PodcastListScreen"
        component={PodcastListScreen}
        options={{ headerShown: false, title: t('podcast.listScreen.titleFull') }}
        initialParams={{ contentDiscoveryPageType: 'Podcasts' }}
      />
      <Stack.Screen
        name="PodcastDetailsScreen"
        component={PodcastDetailsScreen}
        getId={routeIds.PodcastDetailsScreen}
      />
    </Stack.Navigator>
  );
}
