/** How the stacks and top tabs of the app look and move; each navigator asks while it draws. */
import { type StackNavigationOptions, TransitionPresets } from '@react-navigation/stack';
import { StyleSheet, View } from 'react-native';
import { useTranslate } from '@/i18n/LocaleProvider';
import { isRTLLocale } from '@/i18n/locale';
import { layoutDirection } from '@/platform/layoutDirection';
import { motion } from '@/platform/motion';
import { appStyles } from '@/ui/appStyles';
import { colors } from '@/ui/colors';
import { fontStyles } from '@/ui/fontStyles';
import { IconChevronThemed } from '@/ui/icons';
import { GUTTER_HORIZONTAL, GUTTER_HORIZONTAL_SMALL, ICON_STROKE } from '@/ui/metrics';
import { useAppTheme, useNavTheme, useRouteAppTheme } from '@/ui/theme';
import { useNavHeights } from './navDimensions';

const styles = StyleSheet.create({
  backImage: { marginStart: 12, marginEnd: 2 },
  // Brings the stroke of the chevron itself, not its box, to the gutter.
  backImageInset: { marginStart: GUTTER_HORIZONTAL - (6 - ICON_STROKE / 2) - 11, marginEnd: 2 },
});

/** A browser would show each page without a movement when it is left to the navigator. */
export const pageAnimation = (): 'default' | 'none' => (motion.isReduced() ? 'none' : 'default');

const BackChevron = () => (isRTLLocale() ? <IconChevronThemed.Right /> : <IconChevronThemed.Left />);

const HeaderBackImage = () => (
  <View style={styles.backImage}>
    <BackChevron />
  </View>
);

/** The back chevron of a settings page, in line with its rows. */
export const headerBackImageInset = () => (
  <View style={styles.backImageInset}>
    <BackChevron />
  </View>
);

export function HeaderBackground() {
  const isLight = useRouteAppTheme() === 'light';
  return (
    <View style={[StyleSheet.absoluteFill, isLight ? appStyles.backgroundLightMode : appStyles.backgroundDarkMode]} />
  );
}

export function useScreenOptions({ includeHeader = true }: { readonly includeHeader?: boolean } = {}) {
  const theme = useNavTheme();
  const isLight = useRouteAppTheme() === 'light';
  const { header } = useNavHeights();
  const t = useTranslate();
  const card: StackNavigationOptions = {
    animation: pageAnimation(),
    cardStyle: { backgroundColor: theme.background, height: '100%' },
    headerShown: includeHeader,
  };
  if (!includeHeader) return card;
  return {
    ...card,
    ...TransitionPresets.SlideFromRightIOS,
    headerTitle: () => null,
    headerTintColor: theme.primary,
    headerBackTitleStyle: [
      isLight ? fontStyles.styles.body1light : fontStyles.styles.body1,
      layoutDirection.isRtl() && { letterSpacing: 0 },
    ],
    headerBackImage: HeaderBackImage,
    // Many languages have the word only there.
    headerBackAccessibilityLabel: t('common.back', undefined, t('unavailableContentError.action')),
    headerBackTestID: 'HeaderBackButton',
    headerStyle: { borderBottomWidth: 0, height: header },
    headerBackground: () => <HeaderBackground />,
  } satisfies StackNavigationOptions;
}

/** For navigators with tabs at the top. */
export function useTabScreenOptions(backgroundColor = 'transparent') {
  const isLight = useAppTheme() === 'light';
  return {
    tabBarScrollEnabled: true,
    lazy: false,
    swipeEnabled: false,
    tabBarItemStyle: { width: 'auto' },
    tabBarStyle: { backgroundColor, elevation: 0, shadowOpacity: 0 },
    tabBarLabelStyle: { textTransform: 'capitalize', fontWeight: '700', fontSize: GUTTER_HORIZONTAL_SMALL },
    tabBarActiveTintColor: isLight ? colors.black1 : colors.white1,
    tabBarInactiveTintColor: colors.gray1,
    tabBarIndicatorStyle: { backgroundColor: colors.red1 },
  } as const;
}
