/*
 * Ends the settings page with one account button and the version lines. Whether the user store
 * holds a profile decides between signing in and signing out, so the button changes by itself when
 * the profile comes or goes. Signing out asks first through a dialog; signing in only navigates.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useUserStore } from '@/account/stores/user';
import { NavigationService } from '@/core/navigation/NavigationService';
import { useTranslate } from '@/i18n/LocaleProvider';
import { Button } from '@/ui/Button';
import { DialogConfirm } from '@/ui/DialogConfirm';
import { GUTTER_HORIZONTAL, GUTTER_VERTICAL, isTabletDevice } from '@/ui/metrics';
import { VersionLines } from './AppVersion';
import { type DataSyncVersions, withDataSyncVersions } from './dataSyncVersions';

/** The end of the settings: the way out or in, and which app this is. */
export const Footer = withDataSyncVersions((versions: DataSyncVersions) => {
  // The selector gives a boolean, so edits within the profile don't render the footer again. Only
  // null counts as having no profile.
  const hasProfile = useUserStore((user) => user.profile !== null);
  return (
    <View style={styles.footer}>
      <View style={styles.account}>{hasProfile ? <SignOut /> : <SignIn />}</View>
      <VersionLines {...versions} type="body4" isNamed />
    </View>
  );
});

/**
 * Signing in needs no confirmation and keeps no state here. The option passed along tells the
 * sign-in page that going back is possible.
 */
function SignIn() {
  const t = useTranslate();
  const label = t('user.signInToSync');
  return (
    <Button
      block
      text={label}
      accessibilityLabel={label}
      textStyle={styles.label}
      onPress={() => NavigationService.navigateToSignIn({ canGoBack: true })}
      testID="UserMain_SignInButton"
    />
  );
}

function SignOut() {
  const t = useTranslate();
  // Drives only the dialog. Cancelling resets it and leaves the store untouched.
  const [isAsking, setAsking] = useState(false);
  const label = t('settings.signOut');
  // The dialog is closed before the store is called, because this component is unmounted as soon
  // as the profile becomes null. The call isn't awaited, so nothing here reports its outcome.
  const signOut = () => {
    setAsking(false);
    void useUserStore.getState().signOut();
  };
  return (
    <>
      <Button
        ghost
        text={label}
        accessibilityLabel={label}
        textStyle={styles.label}
        style={!isTabletDevice && styles.wide}
        onPress={() => setAsking(true)}
        testID="SignOutButton"
      />
      <DialogConfirm
        visible={isAsking}
        title={t('signOutAlert.title')}
        onPressCancel={() => setAsking(false)}
        cancelTestID="SignOutDialog_Cancel"
        onPressOk={signOut}
        labelOk={t('signOutAlert.confirm')}
        okTestID="SignOutDialog_Confirm"
        testID="SignOutDialog"
      />
    </>
  );
}

/**
 * The full width applies to the sign-out button on devices that aren't tablets.
 */
const styles = StyleSheet.create({
  footer: { paddingHorizontal: GUTTER_HORIZONTAL, marginVertical: GUTTER_VERTICAL },
  account: { marginBottom: GUTTER_VERTICAL },
  wide: { width: '100%' },
  label: { fontWeight: '600' },
});
