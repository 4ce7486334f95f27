import { StyleSheet, View } from 'react-native';
import { useTranslate } from '@/i18n/LocaleProvider';
import type { TextKey } from '@/i18n/textKeys';
import { appStyles } from './appStyles';
import { ScreenTemplate } from './ScreenTemplate';
import { Typography } from './Typography';

const styles = StyleSheet.create({ title: { opacity: 0.4 } });

/** Holds the place of a screen that is not there yet: its name, and nothing that could be taken for a fault. */
export const ScreenToCome = ({ title, testID }: { readonly title: TextKey; readonly testID: string }) => {
  const t = useTranslate();
  return (
    <ScreenTemplate testID={testID}>
      <View style={appStyles.contentCenter}>
        <Typography type="h5" style={styles.title}>
          {t(title)}
        </Typography>
      </View>
    </ScreenTemplate>
  );
};
