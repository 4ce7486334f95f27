import { type RouteProp, useRoute } from '@react-navigation/native';
import { createStackNavigator } from '@react-navigation/stack';
import { SettingsStack } from '@/app/navigation/stacks/SettingsStack';
import { TALK_PAGE } from '@/app/navigation/stacks/sharedPages';
import { NAV_ROUTES, type Screens } from '@/core/navigation/routes';
import { SurpriseMeScreen } from '@/discover/surprise/SurpriseMeScreen';
import { useTranslate } from '@/i18n/LocaleProvider';
import { pageLayout } from '@/ui/navigation/pageOnItsWay';
import { useScreenOptions } from '@/ui/navigation/screenOptions';

const Stack = createStackNavigator<Screens, typeof NAV_ROUTES.SURPRISE_ME.NAV>();

/** A talk by chance. A tab, and a page of other tabs, where it has a header to go back with. */
export function SurpriseMeStack() {
  const t = useTranslate();
  const { headerShown = true } = useRoute<RouteProp<Screens, 'SurpriseMeStack'>>().params ?? {};
  return (
    <Stack.Navigator
      screenLayout={pageLayout}
      id={NAV_ROUTES.SURPRISE_ME.NAV}
      initialRouteName={NAV_ROUTES.SURPRISE_ME.SCREEN}
      screenOptions={useScreenOptions()}
    >
      {/* Without an id of its own for each talk: the next surprise takes the place of the last. */}
      <Stack.Screen
        name={NAV_ROUTES.SURPRISE_ME.SCREEN}
        component={SurpriseMeScreen}
        options={{ headerShown, title: t('surpriseMe.tabTitle') }}
        initialParams={{ addSafeArea: !headerShown, sourceContext: 'SurpriseMe: [surprise-me]' }}
      />
      <Stack.Screen name={NAV_ROUTES.SETTINGS.STACK} component={SettingsStack} options={{ headerShown: false }} />
      <Stack.Screen {...TALK_PAGE} />
    </Stack.Navigator>
  );
}
