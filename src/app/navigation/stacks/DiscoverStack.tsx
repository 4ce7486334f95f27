/*
 * Builds a stack of two pages, the discovery page and the talk opened from it. The first draws no
 * header here, while a talk has one with an empty title.
 */
import { createStackNavigator } from '@react-navigation/stack';
import { routeIds, type Screens } from '@/core/navigation/routes';
import { Discover } from '@/discover/Discover';
import { VideoScreen } from '@/discover/talk/VideoScreen';
import { useTranslate } from '@/i18n/LocaleProvider';
import { pageLayout } from '@/ui/navigation/pageOnItsWay';
import { useScreenOptions } from '@/ui/navigation/screenOptions';

/**
 * Made once at module level: a navigator created during render would be a new component type each
 * time and lose its pages.
 */
const Stack = createStackNavigator<Screens>();

/** The tab where talks are looked for. */
export function DiscoverStack() {
  const t = useTranslate();
  return (
    <Stack.Navigator screenLayout={pageLayout} screenOptions={useScreenOptions()}>
      <Stack.Screen
        name="DiscoverScreen"
        component={Discover}
        options={{ headerShown: false, title: t('discover.title') }}
        initialParams={{ contentDiscoveryPageType: 'Discover' }}
      />
      <Stack.Screen name="VideoScreen" component={VideoScreen} getId={routeIds.VideoScreen} options={{ title: '' }} />
    </Stack.Navigator>
  );
}
