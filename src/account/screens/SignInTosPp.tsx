import { StyleSheet, View } from 'react-native';
import { useTranslate } from '@/i18n/LocaleProvider';
import type { TextKey } from '@/i18n/textKeys';
import { colors } from '@/ui/colors';
import { Checkbox } from '@/ui/form/Checkbox';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import { openPrivacyPolityUrl, openTosUrl } from './openUrl';

interface Props {
  readonly isChecked: boolean;
  readonly onToggleAcceptRecommendations: (isChecked: boolean) => void;
}

const BLANK = ' ';

/** The consent to news, and what one agrees to by signing in. */
export function SignInTosPp({ isChecked, onToggleAcceptRecommendations }: Props) {
  const t = useTranslate();
  const page = (text: TextKey, testID: string, open: () => void) => (
    <Typography type="body4" weight="600" accessibilityRole="link" testID={testID} onPress={open}>
      {t(text)}
    </Typography>
  );
  return (
    <View testID="SignInTosPp" style={styles.block}>
      <Touchable
        accessible
        accessibilityRole="checkbox"
        accessibilityState={{ checked: isChecked }}
        accessibilityLabel={t('a11y.auth.toggleNewsConsent')}
        onPress={() => onToggleAcceptRecommendations(!isChecked)}
        style={styles.consent}
        testID="SignInTosPp_ConsentToggle"
      >
        <Checkbox isChecked={isChecked} appTheme="dark" style={styles.box} testID="ConsentCheckbox" />
        <Typography type="body4" color={colors.gray1} style={styles.text}>
          {t('signIn.toupp.news')}
        </Typography>
      </Touchable>
      <Typography type="body4" color={colors.gray1}>
        {t('signIn.toupp.prefix')}
        {BLANK}
        {page('signIn.toupp.tou', 'SignInTosPp_TermsLink', () => void openTosUrl())}
        {BLANK}
        {t('common.and')}
        {BLANK}
        {page('signIn.toupp.pp', 'SignInTosPp_PrivacyLink', () => void openPrivacyPolityUrl())}.
      </Typography>
    </View>
  );
}

const styles = StyleSheet.create({
  block: { marginTop: 20, gap: 14 },
  consent: { flexDirection: 'row', alignItems: 'flex-start', minHeight: 40 },
  box: { marginTop: 4, marginEnd: 10 },
  text: { flex: 1 },
});
