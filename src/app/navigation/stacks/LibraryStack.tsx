import { createStackNavigator } from '@react-navigation/stack';
import { routeIds, type Screens } from '@/core/navigation/routes';
import { VideoScreen } from '@/discover/talk/VideoScreen';
import { pageLayout } from '@/ui/navigation/pageOnItsWay';
import { useScreenOptions } from '@/ui/navigation/screenOptions';
import { ScreenToCome } from '@/ui/ScreenToCome';

const Stack = createStackNavigator<Screens>();

// not built yet: the tab's own screen.
const LibraryTab = () => <ScreenToCome title="library.tabTitle" testID="LibraryTab" />;

export const LibraryStack = () => (
  <Stack.Navigator screenLayout={pageLayout} screenOptions={useScreenOptions()}>
    <Stack.Screen name="LibraryTab" component={LibraryTab} />
    <Stack.Screen name="VideoScreen" component={VideoScreen} getId={routeIds.VideoScreen} />
  </Stack.Navigator>
);
