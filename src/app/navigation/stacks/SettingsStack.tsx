import { createStackNavigator } from '@react-navigation/stack';
import type { Screens } from '@/core/navigation/routes';
import { useScreenOptions } from '@/ui/navigation/screenOptions';
import { ScreenToCome } from '@/ui/ScreenToCome';

const Stack = createStackNavigator<Screens>();

// not built yet: the settings.
const SettingsScreen = () => <ScreenToCome title="settings.title" testID="SettingsScreen" />;

export const SettingsStack = () => (
  <Stack.Navigator screenOptions={useScreenOptions()}>
    <Stack.Screen name="SettingsScreen" component={SettingsScreen} />
  </Stack.Navigator>
);
