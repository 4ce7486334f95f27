/*
 * Draws one centred, translated message on a full screen, with the alert role so that assistive
 * technology can announce it. VideoScreen shows it once a talk's record is still absent a moment
 * after reading has ended.
 */
import { StyleSheet, View } from 'react-native';
import { useTranslate } from '@/i18n/LocaleProvider';
import { appStyles } from '@/ui/appStyles';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { ScreenTemplate } from '@/ui/ScreenTemplate';
import { Typography } from '@/ui/Typography';

/** For a talk that was withdrawn while something still led to it. */
export function TalkNotFound() {
  const t = useTranslate();
  return (
    <ScreenTemplate background testID="TalkNotFound">
      <View style={[appStyles.contentCenter, styles.text]}>
        <Typography type="body1" style={appStyles.textCenter} accessibilityRole="alert">
          {t('player.videoNotFound')}
        </Typography>
      </View>
    </ScreenTemplate>
  );
}

const styles = StyleSheet.create({ text: { paddingHorizontal: GUTTER_HORIZONTAL } });
