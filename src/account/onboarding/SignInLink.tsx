import { useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { useUserStore } from '@/account/stores/user';
import { Analytics } from '@/analytics/Analytics';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { isFresh } from '@/core/isFresh';
import { NavigationService } from '@/core/navigation/NavigationService';
import { useTranslate } from '@/i18n/LocaleProvider';
import { Link } from '@/ui/form/Link';
import { GUTTER_HORIZONTAL_HALF } from '@/ui/metrics';
import { useIsTablet } from '@/ui/tablet';

const PAGE_COMES_MS = 1_000;

interface Props {
  /** Past the sign-in: back into the app where it was opened there, else on without an account. */
  readonly unauthenticated?: boolean;
  readonly onBeforeNavigate?: () => void;
}

/** At the foot of the entry screens: past the sign-in, or to it. */
export function SignInLink({ unauthenticated = false, onBeforeNavigate }: Props) {
  const t = useTranslate();
  const isTablet = useIsTablet();

  const pressedAt = useRef<number>(undefined);

  const goOn = () => {
    // The second tap of a double tap would answer the next page's question, too.
    if (isFresh(pressedAt.current, PAGE_COMES_MS)) return;
    pressedAt.current = Date.now();
    onBeforeNavigate?.();
    if (!unauthenticated) return NavigationService.navigateToSignIn();
    if (NavigationService.returnInside()) return;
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
