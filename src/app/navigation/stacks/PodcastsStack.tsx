import { createStackNavigator } from '@react-navigation/stack';
import { routeIds } from '@/core/navigation/routes';
import { useScreenOptions } from '@/ui/navigation/screenOptions';
import { ScreenToCome } from '@/ui/ScreenToCome';

const Stack = createStackNavigator();

// not built yet: the tab's own screens.
const PodcastListScreen = () => <ScreenToCome title="podcasts.tabTitle" testID="PodcastListScreen" />;
const PodcastDetailsScreen = () => <ScreenToCome title="podcasts.tabTitle" testID="PodcastDetailsScreen" />;

export const PodcastsStack = () => (
  <Stack.Navigator screenOptions={useScreenOptions()}>
    <Stack.Screen name="PodcastListScreen" component={PodcastListScreen} />
    <Stack.Screen name="PodcastDetailsScreen" component={PodcastDetailsScreen} getId={routeIds.PodcastDetailsScreen} />
  </Stack.Navigator>
);
