/*
 * Builds the Library tab's stack: the tab's own page at the root, with talks, podcasts, settings
 * and surprises above it. The two content pages come from shared props, the other two are nested
 * navigators that draw their own headers.
 */
import { createStackNavigator } from '@react-navigation/stack';
import { SettingsStack } from '@/app/navigation/stacks/SettingsStack';
import { SurpriseMeStack } from '@/app/navigation/stacks/SurpriseMeStack';
import { PODCAST_PAGE, TALK_PAGE } from '@/app/navigation/stacks/sharedPages';
import { NAV_ROUTES, type Screens } from '@/core/navigation/routes';
import { useTranslate } from '@/i18n/LocaleProvider';
import { LibraryTab } from '@/library/LibraryTab';
import { pageLayout } from '@/ui/navigation/pageOnItsWay';
import { useScreenOptions } from '@/ui/navigation/screenOptions';

const { STACK } = NAV_ROUTES.LIBRARY;
/**
 * The second type argument is the navigator's id, and the id prop below must be the same constant.
 * Pages nested deeper can name that id in getParent to reach this stack instead of the nearest
 * one.
 */
const Stack = createStackNavigator<Screens, typeof STACK>();

/** The Library, and what opens from it. */
export function LibraryStack() {
  const t = useTranslate();
  return (
    <Stack.Navigator
      id={STACK}
      initialRouteName="LibraryTab"
      screenLayout={pageLayout}
      screenOptions={useScreenOptions()}
    >
      <Stack.Screen
        name="LibraryTab"
        component={LibraryTab}
        options={{ headerShown: false, title: t('library.tabTitle') }}
      />
      <Stack.Screen {...TALK_PAGE} />
      <Stack.Screen {...PODCAST_PAGE} />
      <Stack.Screen name="SettingsStack" component={SettingsStack} options={{ headerShown: false }} />
      <Stack.Screen name="SurpriseMeStack" component={SurpriseMeStack} options={{ headerShown: false }} />
    </Stack.Navigator>
  );
}
