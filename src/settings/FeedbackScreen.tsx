/*
 * Lets the user write feedback and opens it as a mail in the device's mail app, with a block of
 * diagnostics after the text. The text is kept in the page, while cancel and submit are placed in
 * the navigation header through options. Submitting gathers device facts and store values, builds
 * the mail link, opens it and leaves the page. Any failure on that path is logged and keeps the
 * text for another try.
 */
import { useNavigation } from '@react-navigation/native';
import type { StackNavigationProp } from '@react-navigation/stack';
import { useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, type TextInputProps, View } from 'react-native';
import { openPrivacyPolityUrl } from '@/account/screens/openUrl';
import { useUserSettingsStore } from '@/account/stores/settings';
import { useUserStore } from '@/account/stores/user';
import { Analytics } from '@/analytics/Analytics';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import type { Screens } from '@/core/navigation/routes';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { toError } from '@/core/toError';
import { useTranslate } from '@/i18n/LocaleProvider';
import { getSubtitleLanguage } from '@/i18n/languages';
import { getCurrentLocale, getSystemLocale } from '@/i18n/locale';
import { facts } from '@/platform/facts';
import { links } from '@/platform/links';
import { colors } from '@/ui/colors';
import { Input } from '@/ui/form/Input';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { ScreenTemplate } from '@/ui/ScreenTemplate';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import { useTabletMetrics } from '@/ui/tablet';
import { useAppTheme } from '@/ui/theme';
import { toast } from '@/ui/toast/toast';
import { type DataSyncVersions, withDataSyncVersions } from './dataSyncVersions';
import { type Diagnostics, diagnosticsBlock, mailLink } from './feedbackMail';
import { ScreenHeader } from './ScreenHeader';

/** As things are at this moment. Rejects when the device does not tell. */
async function readDiagnostics(versions: DataSyncVersions): Promise<Diagnostics> {
  // Both device calls are awaited before any store is read, so the settings, the user and the
  // network type are taken together after the last wait. If either call rejects, no diagnostics
  // are made and the error reaches the catch in submit.
  const ipAddress = await facts.ipAddress();
  const deviceName = await facts.deviceName();
  const { applicationId, model, osName, osVersion, brand } = facts.facts;
  const { appLocale, preferredSubtitleLanguage, notifications } = useUserSettingsStore.getState();
  const { isAuthenticated, email } = useUserStore.getState();
  // An empty setting is reported as off, and the same value is used to look up the name. If no
  // language is found, the name is undefined while the setting is still reported.
  const subtitleSetting = preferredSubtitleLanguage || 'off';
  return {
    ...versions,
    nowMs: Date.now(),
    packageName: applicationId,
    appVersion: APP_VERSION,
    buildNumber: BUILD_VERSION,
    deviceName,
    model,
    osName,
    osVersion,
    brand,
    networkType: useRuntimeStore.getState().networkType,
    ipAddress,
    currentLocale: getCurrentLocale(),
    appLocale,
    subtitleName: getSubtitleLanguage(subtitleSetting)?.label,
    subtitleSetting,
    systemLocale: getSystemLocale(),
    newRecommendations: notifications.newRecommendations,
    allTalks: notifications.allTalks,
    isAuthenticated,
    email,
  };
}

/** A letter to support. The user sends it from the mail app, or doesn't. */
export const UserFeedback = withDataSyncVersions(function FeedbackPage(versions: DataSyncVersions) {
  const t = useTranslate();
  const navigation = useNavigation<StackNavigationProp<Screens, 'UserFeedbackScreen'>>();
  const [text, setText] = useState('');
  // A ref changes at once, where state would change only with the next render. Two quick presses
  // therefore can't both pass the check in submit.
  const isSubmitting = useRef(false);

  const submit = async () => {
    // A press during a running submit is dropped, not queued.
    if (isSubmitting.current) return;
    isSubmitting.current = true;
    try {
      const diagnostics = diagnosticsBlock(await readDiagnostics(versions));
      // The user may have left while the device was answering. Stopping here keeps the mail app
      // from opening over another page; the finally block still releases the guard.
      if (!navigation.isFocused()) return;
      // In end-to-end runs the left side is true, so no link is opened and the rest of the success
      // path still runs. The diagnostics are appended directly to the text, so any separation
      // between them has to come from the block itself.
      const isOpen = __E2E__ || (await links.open(mailLink(t('feedback.emailSubject'), text + diagnostics)));
      // A false answer is turned into an error so that it takes the same path as a rejected call:
      // logged, toast shown, text kept.
      if (!isOpen) throw new Error('No app takes mail');
      void Analytics.logEvent('feedback_submit');
      setText('');
      // Focus is checked again because opening the link was another wait. Going back without the
      // check could close a page other than this one.
      if (navigation.isFocused()) navigation.goBack();
    } catch (error) {
      // The error is logged even when the page has lost focus; only the toast depends on the user
      // still being here.
      ErrorTracker.logError(toError(error), {
        context: { screen: 'UserFeedback', item: 'onPressSubmit' },
      });
      if (navigation.isFocused()) toast.show({ id: 'feedback', message: t('error.toasts.oopsRetry'), error: true });
    } finally {
      // Runs after success, failure and the early return alike, so the button works again in each
      // case.
      isSubmitting.current = false;
    }
  };

  // The header button is created once per navigation object and translation, not per keystroke.
  // Refreshing this ref on each render lets the old button reach the newest closure: after typing
  // "a" and then "ab", a press sends "ab". Calling submit directly from the header would send the
  // text of the render in which the options were set.
  const latestSubmit = useRef(submit);
  latestSubmit.current = submit;
  // A layout effect runs before the screen is painted, so the buttons don't appear a frame late.
  // The translation is a dependency, so a new one relabels them.
  useLayoutEffect(() => {
    navigation.setOptions({
      headerLeft: () => (
        <NavigationButtonWithSettings text={t('common.cancel')} onPress={navigation.goBack} testID="CancelButton" />
      ),
      headerRight: () => (
        <NavigationButtonWithSettings
          text={t('common.submit')}
          onPress={() => latestSubmit.current()}
          testID="SubmitButton"
        />
      ),
    });
  }, [navigation, t]);

  return (
    <ScreenTemplate
      scroll
      keyboardShouldPersistTaps="handled"
      contentContainerStyle={styles.page}
      testID="UserFeedbackScreen"
    >
      <ScreenHeader title={t('feedback.title')} />
      <View style={styles.box}>
        <InputBox
          value={text}
          onChangeText={setText}
          placeholder={t('feedback.shareYourThoughts')}
          placeholderTextColor={colors.white4}
          autoFocus
          testID="FeedbackInput"
        />
      </View>
      <PrivacyNote />
    </ScreenTemplate>
  );
});

/**
 * The link is nested inside the outer text so that it flows on in the same paragraph instead of
 * starting a block of its own.
 */
function PrivacyNote() {
  const t = useTranslate();
  const color = useAppTheme() === 'light' ? colors.black3_50p : colors.white1;
  return (
    <Typography type="body2" style={styles.note}>
      {t('feedback.privacyNote')}
      <Typography
        type="body2"
        color={color}
        accessibilityRole="link"
        onPress={() => openPrivacyPolityUrl('UserFeedbackScreen')}
        style={styles.link}
        testID="Feedback_PrivacyLink"
      >
        {`${t('feedback.privacyLink')}.`}
      </Typography>
    </Typography>
  );
}

/** Several lines of text between two lines. */
export const InputBox = (props: TextInputProps) => (
  <View style={styles.input}>
    <Input multiline textAlignVertical="top" style={styles.text} {...props} />
  </View>
);

/**
 * All three are optional; without text the button shows an empty string, and without a handler it
 * has nothing to call.
 */
interface NavigationButtonProps {
  readonly text?: string;
  readonly onPress?: () => void;
  readonly testID?: string;
}

/** A word in the header of a page. */
export function NavigationButtonWithSettings({ text = '', onPress, testID }: NavigationButtonProps) {
  // The navbar height is used as a minimum, so the touch area fills the bar but may still grow
  // with larger text.
  const { navbarHeight } = useTabletMetrics();
  return (
    <Touchable onPress={onPress} style={[styles.button, { minHeight: navbarHeight }]} testID={testID}>
      <Typography type="body1">{text}</Typography>
    </Touchable>
  );
}

/**
 * The box grows with the page but stays between 130 and 210 high, while the input fills it. The
 * outline width of 0 leaves the upper and lower borders as the only frame.
 */
const styles = StyleSheet.create({
  page: { flexGrow: 1 },
  box: { flex: 1, minHeight: 130, maxHeight: 210 },
  input: { flex: 1, borderTopWidth: 1, borderBottomWidth: 1, borderColor: colors.black3, padding: GUTTER_HORIZONTAL },
  text: { flex: 1, height: '100%', backgroundColor: colors.transparent, outlineStyle: 'solid', outlineWidth: 0 },
  note: { margin: GUTTER_HORIZONTAL },
  link: { textDecorationLine: 'underline' },
  button: { justifyContent: 'center', paddingHorizontal: GUTTER_HORIZONTAL, borderRadius: 3 },
});
