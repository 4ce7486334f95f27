/*
 * Explains what deleting an account means and starts the deletion once the user has ticked a
 * consent box and confirmed in a dialog. The page owns the consent and hands it down to the button
 * row, which owns the progress of the request. The request itself runs in the user store; the row
 * watches the result kept there to learn that it has ended.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useUserStore } from '@/account/stores/user';
import { NavigationService } from '@/core/navigation/NavigationService';
import { useTranslate } from '@/i18n/LocaleProvider';
import type { TextKey } from '@/i18n/textKeys';
import { Button } from '@/ui/Button';
import { colors } from '@/ui/colors';
import { DialogConfirm } from '@/ui/DialogConfirm';
import { Checkbox } from '@/ui/form/Checkbox';
import { GUTTER_HORIZONTAL, GUTTER_VERTICAL, GUTTER_VERTICAL_SMALL } from '@/ui/metrics';
import { ScreenTemplate } from '@/ui/ScreenTemplate';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import { useIsTablet } from '@/ui/tablet';
import { useAppTheme } from '@/ui/theme';
import { ScreenHeader } from './ScreenHeader';

/**
 * The order here is the order on the page. Each entry is also the React key of its list item, so
 * no entry may appear twice.
 */
const CONSIDERATIONS: readonly TextKey[] = [
  'deleteMyAccount.considerLabels.videos',
  'deleteMyAccount.considerLabels.accounts',
  'deleteMyAccount.considerLabels.subscriptions',
  'deleteMyAccount.considerLabels.time',
];

/** What a deletion means, and the way to ask for it. */
export function UserDeleteAccount() {
  const t = useTranslate();
  // Consent lives only in this component, so a newly mounted page starts unticked. Nothing is
  // stored until the deletion is requested.
  const [hasConsent, setConsent] = useState(false);
  return (
    <ScreenTemplate.Scroll testID="UserDeleteAccount" contentContainerStyle={styles.page}>
      <ScreenHeader title={t('settings.deleteMyAccount')} style={styles.header} />
      <Typography type="body1" style={styles.lead}>
        {t('deleteMyAccount.sure')}
      </Typography>
      {CONSIDERATIONS.map((key) => (
        <ListDottedItem key={key}>
          <Typography type="body1" style={styles.text}>
            {t(key)}
          </Typography>
        </ListDottedItem>
      ))}
      <Typography type="body1" style={styles.contact}>
        {t('deleteMyAccount.contact')}
      </Typography>
      <Touchable
        onPress={() => setConsent(!hasConsent)}
        accessibilityRole="checkbox"
        accessibilityState={{ checked: hasConsent }}
        accessibilityLabel={t('a11y.deletion.consentToggle')}
        style={styles.consent}
        testID="DeleteAccount_ConsentToggle"
      >
        <Checkbox isChecked={hasConsent} style={styles.checkbox} testID="ConsentCheckbox" />
        <Typography type="body1" style={styles.text}>
          {t('deleteMyAccount.warning')}
        </Typography>
      </Touchable>
      <Actions hasConsent={hasConsent} />
    </ScreenTemplate.Scroll>
  );
}

/** A request goes on when the page is left; `DeletionResult` tells how it ended. */
function Actions({ hasConsent }: { readonly hasConsent: boolean }) {
  const t = useTranslate();
  const isTablet = useIsTablet();
  // Subscribes to the store, so the row renders again when the outcome arrives, although the call
  // that started the request is not awaited.
  const result = useUserStore((user) => user.deleteMyAccountResult);
  // The path is idle, asking, requesting and back to idle; cancelling goes from asking straight to
  // idle. One value instead of two flags means the dialog can't be open while a request runs.
  const [step, setStep] = useState<'idle' | 'asking' | 'requesting'>('idle');
  // Setting the step first closes the dialog, which shows only while asking, and keeps the delete
  // button disabled while the store works.
  const request = () => {
    setStep('requesting');
    void useUserStore.getState().deleteMyAccount();
  };
  // Only a truthy result ends the request here. An empty one leaves the step alone, so clearing
  // the result in the store doesn't release the button.
  useEffect(() => {
    if (result) setStep('idle');
  }, [result]);
  // Busy covers the open dialog as well as the request. With consent given, the delete button is
  // enabled at idle, then disabled and loading from its first press until a cancel or a result.
  const isBusy = step !== 'idle';
  return (
    <View style={[styles.actions, isTablet && styles.sideBySide]} testID="DeleteAccount_FooterActions">
      <Button
        ghostOnly
        text={t('common.cancel')}
        accessibilityLabel={t('common.cancel')}
        style={isTablet && styles.natural}
        onPress={NavigationService.goBack}
        testID="CancelButton"
      />
      <Button
        block
        style={isTablet && styles.natural}
        text={t('deleteMyAccount.delete')}
        accessibilityLabel={t('deleteMyAccount.delete')}
        enabled={hasConsent && !isBusy}
        isLoading={isBusy}
        onPress={() => setStep('asking')}
        testID="DeleteButton"
      />
      <DialogConfirm
        visible={step === 'asking'}
        title={t('deleteMyAccountAlert.title')}
        description={t('deleteMyAccountAlert.message')}
        onPressCancel={() => setStep('idle')}
        cancelTestID="DeletionConfirmationDialog_Cancel"
        onPressOk={request}
        labelOk={t('deleteMyAccountAlert.confirm')}
        labelOkDestructive
        okTestID="DeletionConfirmationDialog_Confirm"
        testID="DeletionConfirmationDialog"
      />
    </View>
  );
}

/**
 * The children sit beside the dot in a row, so text among them needs to flex if it is to wrap
 * within the remaining width.
 */
interface DottedProps {
  readonly children: ReactNode;
  readonly style?: StyleProp<ViewStyle>;
}

/**
 * The caller's style comes after the row's own and wins where both set the same property.
 */
export function ListDottedItem({ children, style }: DottedProps) {
  // Light gets the dark dot; whatever else the theme hook returns gets the white one.
  const backgroundColor = useAppTheme() === 'light' ? colors.black3 : colors.white1;
  return (
    <View style={[styles.item, style]}>
      <View style={[styles.dot, { backgroundColor }]} />
      {children}
    </View>
  );
}

/**
 * The empty header style has an effect: ScreenHeader lets a given style replace its own, so
 * leaving it out would add a second horizontal gutter inside the page's padding. The dot is 4 by 4
 * with a radius of 2, which makes a circle, and its top margin moves it down from the top edge
 * that the row aligns to.
 */
const styles = StyleSheet.create({
  page: { paddingHorizontal: GUTTER_HORIZONTAL, paddingBottom: GUTTER_VERTICAL },
  // In line with the page, which has a gutter of its own.
  header: {},
  lead: { fontSize: 22, lineHeight: 28, marginBottom: GUTTER_VERTICAL_SMALL },
  item: { flexDirection: 'row', alignItems: 'flex-start', marginBottom: GUTTER_VERTICAL_SMALL },
  dot: { width: 4, height: 4, borderRadius: 2, marginTop: 8, marginEnd: 8 },
  text: { flex: 1 },
  contact: { marginTop: GUTTER_VERTICAL_SMALL },
  consent: { flexDirection: 'row', alignItems: 'flex-start', gap: 12, marginVertical: GUTTER_VERTICAL },
  checkbox: { width: 16, height: 16, marginTop: 2 },
  actions: { gap: GUTTER_VERTICAL_SMALL },
  natural: { width: 'auto' },
  sideBySide: { flexDirection: 'row', justifyContent: 'center' },
});
