/*
 * Draws the Google and Apple sign-in buttons, two thin wrappers that give one shared button its
 * icon, label and provider id. A press notes the time, closes the keyboard, tells the caller,
 * leaves a breadcrumb and then waits for the user store's doSignIn. The noted time makes the
 * button ignore a quick second press.
 */
import { useRef } from 'react';
import { Image, type ImageSourcePropType, StyleSheet, View } from 'react-native';
import { useUserStore } from '@/account/stores/user';
import appleLogo from '@/assets/icons/appleLogo.png';
import googleLogo from '@/assets/icons/googleLogo.png';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { isFresh } from '@/core/isFresh';
import { useTranslate } from '@/i18n/LocaleProvider';
import { keyboard } from '@/platform/keyboard';
import { colors } from '@/ui/colors';
import { SCALED_40 } from '@/ui/metrics';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';

interface ProviderProps {
  readonly navigateBackAfterSignIn?: unknown;
  /** Once for each press that opens the sheet. */
  readonly onOpen?: () => void;
  readonly testID?: string;
}

interface Props extends ProviderProps {
  readonly icon: ImageSourcePropType;
  readonly label: string;
  readonly socialId: 'google' | 'apple';
}

const SHEET_COMES_MS = 1_000;

function SocialSignIn({ icon, label, socialId, testID = 'SocialSignIn', navigateBackAfterSignIn, onOpen }: Props) {
  // A ref and not state: the second tap must see the mark at once, without waiting for a render.
  const openedAt = useRef<number>(undefined);
  const signIn = async () => {
    // A second tap before the sheet covers the button would open another one.
    if (isFresh(openedAt.current, SHEET_COMES_MS)) return;
    // Set before anything else happens, so a tap 300 ms later already finds it and is dropped.
    openedAt.current = Date.now();
    keyboard.dismiss();
    onOpen?.();
    ErrorTracker.leaveBreadcrumb(`Social Sign In: ${label}`);
    await useUserStore.getState().doSignIn(socialId, { navigateBackAfterSignIn });
    // Once the sign-in has settled the button is free again, even within the second, so someone
    // who closes the sheet quickly can retry straight away. If doSignIn throws, this line is
    // skipped and the mark simply runs out.
    openedAt.current = undefined;
  };
  return (
    <Touchable
      accessible
      accessibilityLabel={label}
      onPress={() => void signIn()}
      style={styles.button}
      testID={testID}
    >
      <View style={styles.icon}>
        <Image source={icon} style={styles.logo} />
      </View>
      <Typography type="body1" color={colors.black1} textAlign="center" style={styles.label}>
        {label}
      </Typography>
      <View style={styles.balance} />
    </Touchable>
  );
}

/**
 * The order of the props matters: a caller's testID replaces the one before the spread, while
 * icon, label and provider id come after it and cannot be overridden.
 */
export const GoogleSocialSignIn = (props: ProviderProps) => (
  <SocialSignIn
    testID="GoogleSocialSignIn"
    {...props}
    icon={googleLogo}
    label={useTranslate()('signIn.social.google')}
    socialId="google"
  />
);

export const AppleSocialSignIn = (props: ProviderProps) => (
  <SocialSignIn
    testID="AppleSocialSignIn"
    {...props}
    icon={appleLogo}
    label={useTranslate()('signIn.social.apple')}
    socialId="apple"
  />
);

/**
 * Heights are minimums, so the row can grow when a long label wraps, and the icon's box stretches
 * along with it.
 */
const styles = StyleSheet.create({
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: SCALED_40,
    borderRadius: 3,
    backgroundColor: colors.white1,
  },
  icon: {
    width: SCALED_40,
    alignSelf: 'stretch',
    minHeight: SCALED_40,
    alignItems: 'center',
    justifyContent: 'center',
    borderEndWidth: 1,
    borderEndColor: colors.white3,
  },
  logo: { width: 20, height: 20 },
  label: { flex: 1, paddingVertical: 8 },
  // The label stands in the middle of the whole row.
  balance: { width: SCALED_40 },
});
