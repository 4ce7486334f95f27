/*
 * Builds the home tab's stack, with Home at its root and talks, settings and surprises opening
 * above it. Settings and surprises are whole navigators nested as single pages, so the header of
 * this stack is switched off for them and theirs is the one seen. SurpriseMeStack gets no
 * headerShown param from here, and without one it shows its header.
 */
import { createStackNavigator } from '@react-navigation/stack';
import { SettingsStack } from '@/app/navigation/stacks/SettingsStack';
import { SurpriseMeStack } from '@/app/navigation/stacks/SurpriseMeStack';
import { TALK_PAGE } from '@/app/navigation/stacks/sharedPages';
import { NAV_ROUTES, type Screens } from '@/core/navigation/routes';
import { Home } from '@/home/Home';
import { useTranslate } from '@/i18n/LocaleProvider';
import { pageLayout } from '@/ui/navigation/pageOnItsWay';
import { useScreenOptions } from '@/ui/navigation/screenOptions';

const Stack = createStackNavigator<Screens>();

/** These bring headers of their own. */
const WITHIN = { headerShown: false, title: '' } as const;

/** The first tab: home, and what opens from it. */
export function HomeStack() {
  // The hook is called on each render, so the title is looked up here and not once at module
  // level.
  const t = useTranslate();
  return (
    <Stack.Navigator
      screenLayout={pageLayout}
      initialRouteName={NAV_ROUTES.HOME.SCREEN}
      screenOptions={useScreenOptions()}
    >
      <Stack.Screen
        name={NAV_ROUTES.HOME.SCREEN}
        component={Home}
        options={{ headerShown: false, title: t('videoScreen.home') }}
        initialParams={{ contentDiscoveryPageType: 'Home' }}
      />
      <Stack.Screen {...TALK_PAGE} />
      <Stack.Screen name={NAV_ROUTES.SETTINGS.STACK} component={SettingsStack} options={WITHIN} />
      <Stack.Screen name={NAV_ROUTES.SURPRISE_ME.STACK} component={SurpriseMeStack} options={WITHIN} />
    </Stack.Navigator>
  );
}
