import { createStackNavigator } from '@react-navigation/stack';
import { useScreenOptions } from '@/ui/navigation/screenOptions';
import { ScreenToCome } from '@/ui/ScreenToCome';

const Stack = createStackNavigator();

// not built yet: the settings.
const SettingsScreen = () => <ScreenToCome title="settings.title" testID="SettingsScreen" />;

export const SettingsStack = () => (
  <Stack.Navigator screenOptions={useScreenOptions()}>
    <Stack.Screen name="SettingsScreen" component={SettingsScreen} />
  </Stack.Navigator>
);
