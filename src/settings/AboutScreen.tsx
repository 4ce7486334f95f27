/*
 * Draws the page about the organization: a header, two sections of text and a button that opens a
 * web page. On a tablet the sections stand side by side in equal columns, elsewhere one below the
 * other, with the same elements in both cases and only the styles differing.
 */
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { openUrl } from '@/account/screens/openUrl';
import { Analytics } from '@/analytics/Analytics';
import { useTranslate } from '@/i18n/LocaleProvider';
import type { TextKey } from '@/i18n/textKeys';
import { HOSTS } from '@/platform/hosts';
import { Button } from '@/ui/Button';
import { GUTTER_HORIZONTAL, GUTTER_VERTICAL } from '@/ui/metrics';
import { ScreenTemplate } from '@/ui/ScreenTemplate';
import { Typography } from '@/ui/Typography';
import { useIsTablet } from '@/ui/tablet';
import { ScreenHeader } from './ScreenHeader';

/**
 * Put together once, when the module loads, from the host known at that moment.
 */
const ABOUT_PAGE = `${HOSTS.www}/about/our-organization`;

/** Who makes this app. */
export function UserAboutVYK() {
  const t = useTranslate();
  const isTablet = useIsTablet();
  // The empty list makes this one event for each time the page is mounted, not for each render. An
  // effect may return nothing but a cleanup, so `void` drops what logEvent returns.
  useEffect(() => void Analytics.logEvent('about_vyk'), []);
  return (
    <ScreenTemplate.Scroll testID="UserAboutVYK">
      <ScreenHeader title={t('about.headerTitle')} />
      <View style={[styles.content, isTablet && styles.columns]} testID="AboutVYK_Content">
        <View style={isTablet && styles.column}>
          <Section title="about.title1" text="about.paragraph1" />
        </View>
        <View style={isTablet && styles.column}>
          <Section title="about.title2" text="about.paragraph2" />
          <Button
            block
            ghost
            text={t('about.readMore')}
            accessibilityLabel={t('a11y.user.aboutReadMore')}
            style={styles.readMore}
            onPress={() => openUrl(ABOUT_PAGE, 'UserAboutVYK:readMore')}
            testID="AboutVYK_ReadMoreButton"
          />
        </View>
      </View>
    </ScreenTemplate.Scroll>
  );
}

/**
 * Takes text keys and translates them itself, so a caller can't hand in a plain string by mistake.
 * The fragment adds no view of its own: title and paragraph are laid out directly by the column
 * around them.
 */
function Section({ title, text }: { readonly title: TextKey; readonly text: TextKey }) {
  const t = useTranslate();
  return (
    <>
      <Typography type="h3" accessibilityRole="header">
        {t(title)}
      </Typography>
      <Typography type="body3" style={styles.paragraph}>
        {t(text)}
      </Typography>
    </>
  );
}

/**
 * `columns` and `column` belong together: without the row, `flex: 1` would share out height
 * instead of width. Where the device is no tablet, `false` stands in their place, which React
 * Native ignores.
 */
const styles = StyleSheet.create({
  content: { paddingHorizontal: GUTTER_HORIZONTAL },
  columns: { flexDirection: 'row', gap: GUTTER_HORIZONTAL },
  column: { flex: 1 },
  paragraph: { marginTop: 10, marginBottom: GUTTER_VERTICAL },
  readMore: { marginBottom: 2 * GUTTER_VERTICAL },
});
