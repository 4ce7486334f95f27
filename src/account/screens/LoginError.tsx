import { StyleSheet } from 'react-native';
import { useUserStore } from '@/account/stores/user';
import { useTranslate } from '@/i18n/LocaleProvider';
import { colors } from '@/ui/colors';
import { Typography } from '@/ui/Typography';

/** Tells that the last attempt failed, where it was made in one of these ways. */
export function LoginError({ of: ways }: { readonly of: readonly string[] }) {
  const t = useTranslate();
  const hasFailed = useUserStore(({ loginError }) => typeof loginError === 'string' && ways.includes(loginError));
  if (!hasFailed) return null;
  return (
    <Typography
      type="body3"
      color={colors.red1}
      textAlign="center"
      accessible
      accessibilityRole="alert"
      style={styles.text}
      testID="LoginError"
    >
      {t('signIn.errorMessage')}
    </Typography>
  );
}

const styles = StyleSheet.create({ text: { marginBottom: 20 } });
