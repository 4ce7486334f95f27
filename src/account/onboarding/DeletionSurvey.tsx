/*
 * Shows a bottom sheet that asks for a reason, a free text, or both, and sends them as one
 * analytics event. The parent owns the visibility: `isVisible` opens and closes the sheet through
 * its ref, and `onClose` tells the parent that the survey is over. The answers live in the
 * survey's own state, with the text field controlled from there. Only the done button sends
 * anything; the close button and the back action just close the sheet.
 */
import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Analytics } from '@/analytics/Analytics';
import { useTranslate } from '@/i18n/LocaleProvider';
import { BottomSheet, type BottomSheetHandle } from '@/ui/BottomSheet/BottomSheet';
import { Button } from '@/ui/Button';
import { colors } from '@/ui/colors';
import { cutText } from '@/ui/cutText';
import { Input } from '@/ui/form/Input';
import { IconClose } from '@/ui/icons';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { useBackCloses } from '@/ui/navigation/useBackCloses';
import { RadioButton } from '@/ui/RadioButton';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import { useIsTablet } from '@/ui/tablet';

/**
 * Used three times, and they have to agree: as the input's own limit, for cutting the text, and
 * for the counter.
 */
const MAX_LENGTH = 255;
/**
 * Each key is sent as the reason and also completes a translation key, so renaming one affects
 * both. The position makes the test id: 'not_interested' is `RadioButton0` and 'other' is
 * `RadioButton5`.
 */
const REASONS = [
  'not_interested',
  'no_value',
  'broken_app',
  'duplicated_account',
  'privacy_concerns',
  'other',
] as const;
/**
 * Kept outside the component, so each render hands the sheet the same array.
 */
const SNAP_POINTS = ['92%'] as const;

/**
 * `onClose` is called by the done button and also handed to the sheet, so the parent should cope
 * with being told twice.
 */
interface Props {
  readonly isVisible: boolean;
  readonly testID?: string;
  readonly onClose: () => void;
}

/**
 * The text is held by the parent, because `finish` has to read it.
 */
interface FeedbackProps {
  readonly text: string;
  readonly onChange: (text: string) => void;
}

function Feedback({ text, onChange }: FeedbackProps) {
  const t = useTranslate();
  // An empty field states the limit, "255" with the `maxChar` words; after "Hello" it counts down,
  // "250" with the `charLeft` words. The stored text is cut to the limit, which keeps the number
  // from going below 0.
  const left = text ? `${MAX_LENGTH - text.length} ${t('common.charLeft')}` : `${MAX_LENGTH} ${t('common.maxChar')}`;
  return (
    <View>
      <Input
        testID="SurveyTextArea"
        accessibilityLabel={t('a11y.deletion.feedbackInput')}
        placeholder={t('deleteMyAccountSurvey.feedbackPlaceholder')}
        placeholderTextColor={colors.gray1}
        multiline
        numberOfLines={6}
        maxLength={MAX_LENGTH}
        textAlignVertical="top"
        style={styles.feedback}
        value={text}
        onChangeText={(next) => onChange(cutText(next, MAX_LENGTH))}
      />
      <Typography type="note" color={colors.gray1} style={styles.left}>
        {left}
      </Typography>
    </View>
  );
}

/** After an account was deleted: why? The answer is sent and kept nowhere. */
export function DeletionSurvey({ isVisible, testID = 'DeletionSurvey', onClose }: Props) {
  const t = useTranslate();
  const isTablet = useIsTablet();
  const sheet = useRef<BottomSheetHandle>(null);
  // Undefined until a reason is picked. Pressing a radio button only sets its key, so a choice can
  // be changed but not taken back.
  const [reason, setReason] = useState<(typeof REASONS)[number]>();
  const [feedback, setFeedback] = useState('');

  // Turns the parent's flag into calls on the sheet, which is moved through its handle and not by
  // a prop. It runs after mounting as well, so a survey that starts visible expands at once.
  useEffect(() => {
    if (isVisible) sheet.current?.expand();
    else sheet.current?.close();
  }, [isVisible]);
  // Back takes the same way as the close button: it closes the sheet and skips `finish`, so a
  // half-filled answer isn't sent.
  useBackCloses(isVisible, () => sheet.current?.close());

  const finish = () => {
    if (!isVisible) return; // a second tap, while the sheet leaves
    // One of the two is enough. Text alone is sent with the reason 'no_answer', a reason alone
    // with an empty text, and with neither there is no event at all.
    if (reason || feedback) {
      Analytics.logMixpanelEvent('deactivate_free_form_feedback', {
        reason: reason ?? 'no_answer',
        free_form_feedback: feedback,
      });
    }
    // Doesn't touch the sheet itself: the parent is expected to set `isVisible` to false, and the
    // effect above then closes it.
    onClose();
  };

  return (
    <BottomSheet ref={sheet} snapPoints={SNAP_POINTS} onClose={onClose} backgroundColor={colors.black3}>
      <ScrollView testID={testID} showsVerticalScrollIndicator={false} contentContainerStyle={styles.content}>
        <Touchable
          testID="DeletionSurvey_CloseButton"
          accessibilityLabel={t('a11y.deletion.closeSurvey')}
          onPress={() => sheet.current?.close()}
          hitSlop={10}
          style={styles.close}
        >
          <IconClose color={colors.white1} />
        </Touchable>
        <Typography type="h7" weight="500">
          {`${t('deleteMyAccountSurvey.title.line1')}\n${t('deleteMyAccountSurvey.title.line2')}`}
        </Typography>
        <Typography type="body3">{t('deleteMyAccountSurvey.time')}</Typography>
        <Typography type="body3">
          {[t('deleteMyAccountSurvey.reason.title.line1'), t('deleteMyAccountSurvey.reason.title.line2')].join(
            isTablet ? ' ' : '\n',
          )}
        </Typography>
        <View>
          {REASONS.map((key, index) => (
            <RadioButton
              key={key}
              testID={`RadioButton${index}`}
              label={t(`deleteMyAccountSurvey.reason.${key}`)}
              isSelected={reason === key}
              onChange={() => setReason(key)}
            />
          ))}
        </View>
        <Feedback text={feedback} onChange={setFeedback} />
        <Button
          testID="DoneButton"
          block
          text={t('common.done')}
          accessibilityLabel={t('common.done')}
          onPress={finish}
        />
      </ScrollView>
    </BottomSheet>
  );
}

/**
 * Defined below the components that use it, which works because they read it only when they
 * render, after the whole module has run.
 */
const styles = StyleSheet.create({
  content: { paddingHorizontal: GUTTER_HORIZONTAL, paddingBottom: 40, gap: 14 },
  left: { marginTop: 6 },
  close: { alignSelf: 'flex-end' },
  feedback: { height: 130, padding: 12, paddingLeft: 12, borderRadius: 3, backgroundColor: colors.black1 },
});
