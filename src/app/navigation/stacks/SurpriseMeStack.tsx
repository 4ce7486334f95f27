import { createStackNavigator } from '@react-navigation/stack';
import { routeIds, type Screens } from '@/core/navigation/routes';
import { VideoScreen } from '@/discover/talk/VideoScreen';
import { useScreenOptions } from '@/ui/navigation/screenOptions';
import { ScreenToCome } from '@/ui/ScreenToCome';

const Stack = createStackNavigator<Screens>();

// not built yet: the tab's own screen.
const SurpriseMeScreen = () => <ScreenToCome title="surpriseMe.tabTitle" testID="SurpriseMeScreen" />;

export const SurpriseMeStack = () => (
  <Stack.Navigator screenOptions={useScreenOptions()}>
    <Stack.Screen name="SurpriseMeScreen" component={SurpriseMeScreen} />
    <Stack.Screen name="VideoScreen" component={VideoScreen} getId={routeIds.VideoScreen} />
  </Stack.Navigator>
);
