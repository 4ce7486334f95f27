import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTranslate } from '@/i18n/LocaleProvider';
import { keyboard } from '@/platform/keyboard';
import { useObservable } from '@/platform/useObservable';
import { Button } from '@/ui/Button';
import { useBottomContentPadding } from '@/ui/bottomCover';
import { OnBoardingHeader } from '@/ui/form/OnBoardingHeader';
import { GUTTER_HORIZONTAL, isTabletDevice } from '@/ui/metrics';
import { ScreenTemplate, type ScreenTemplateProps } from '@/ui/ScreenTemplate';
import { useTabletMetrics } from '@/ui/tablet';

interface Props extends Pick<ScreenTemplateProps, 'testID' | 'accessible'> {
  readonly title: string;
  /** Makes room for the keyboard; on unless told otherwise. */
  readonly isAvoidingKeyboard?: boolean;
  readonly children: ReactNode;
  /** Stands at the lower edge. */
  readonly foot?: ReactNode;
}

/** Every form on the way into the app: a title and one column, narrow on a tablet, clear of the keyboard. */
export function EntryScreen({ title, isAvoidingKeyboard = true, children, foot, ...template }: Props) {
  // Android lays the keyboard over the app's window, so the form ends where it begins and can be scrolled above it.
  const covered = useObservable(keyboard);
  // The bar of what plays leaves room for the tabs, which aren't here.
  const { tabHeight } = useTabletMetrics();
  const isBarShown = useBottomContentPadding() > 0;
  return (
    <View style={[styles.screen, isAvoidingKeyboard && { paddingBottom: covered }]}>
      <ScreenTemplate
        {...template}
        forceSafeArea
        scroll
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.content}
      >
        <View style={[styles.column, isBarShown && { paddingBottom: tabHeight }]}>
          <OnBoardingHeader>
            <OnBoardingHeader.Title testID="Title">{title}</OnBoardingHeader.Title>
          </OnBoardingHeader>
          {children}
          <View style={styles.space} />
          {foot}
        </View>
      </ScreenTemplate>
    </View>
  );
}

interface SubmitProps {
  readonly label?: string;
  readonly isEnabled?: boolean;
  readonly isLoading?: boolean;
  readonly testID?: string;
  readonly onPress: () => void;
}

/** The one button of such a form. */
export function SubmitButton({ label, isEnabled = true, isLoading, testID = 'Next', onPress }: SubmitProps) {
  const t = useTranslate();
  const text = label ?? t('common.continue');
  return (
    <Button
      testID={testID}
      block
      blue
      text={text}
      accessibilityLabel={text}
      isLoading={isLoading}
      enabled={isEnabled}
      onPress={onPress}
    />
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  content: { flexGrow: 1 },
  column: {
    flexGrow: 1,
    width: '100%',
    maxWidth: isTabletDevice ? 320 + 2 * GUTTER_HORIZONTAL : undefined,
    paddingHorizontal: GUTTER_HORIZONTAL,
    alignSelf: 'center',
  },
  space: { flex: 1, minHeight: 20 },
});
