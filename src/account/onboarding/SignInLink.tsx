import { StyleSheet, View } from 'react-native';
import { useUserStore } from '@/account/stores/user';
import { Analytics } from '@/analytics/Analytics';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { NavigationService } from '@/core/navigation/NavigationService';
import { useTranslate } from '@/i18n/LocaleProvider';
import { Link } from '@/ui/form/Link';
import { GUTTER_HORIZONTAL_HALF } from '@/ui/metrics';
import { useIsTablet } from '@/ui/tablet';

interface Props {
  /** Goes on without an account instead of signing in. */
  readonly unauthenticated?: boolean;
  readonly canGoBack?: boolean;
  readonly onBeforeNavigate?: () => void;
}

/** At the foot of the entry screens: past the sign-in, or to it. */
export function SignInLink({ unauthenticated = false, canGoBack = false, onBeforeNavigate }: Props) {
  const t = useTranslate();
  const isTablet = useIsTablet();

  const goOn = () => {
    onBeforeNavigate?.();
    if (canGoBack && NavigationService.canGoBack()) return NavigationService.goBack();
    if (!unauthenticated) return NavigationService.navigateToSignIn();
    void Analytics.logEvent('sailthru_onboarding_skip');
    ErrorTracker.leaveBreadcrumb('Use App Unauthenticated');
    useUserStore.getState().useAppUnauthenticated();
  };

  return (
    <View style={isTablet ? styles.tablet : styles.phone}>
      <Link testID={unauthenticated ? 'SkipSignInLink' : 'SignInLink'} onPress={goOn}>
        {t(unauthenticated ? 'signIn.skip' : 'signIn.alreadyHaveAccount')}
      </Link>
    </View>
  );
}

const styles = StyleSheet.create({
  phone: { marginBottom: 10, paddingHorizontal: GUTTER_HORIZONTAL_HALF },
  tablet: { marginBottom: 40 },
});
