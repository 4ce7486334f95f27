import { StyleSheet, View } from 'react-native';
import { useTranslate } from '@/i18n/LocaleProvider';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';
import { Typography } from '@/ui/Typography';

/** Says that there is nothing to show: for the text that somebody typed, else for what they chose. */
export function SearchNoResults({ keywords }: { readonly keywords?: string }) {
  const t = useTranslate();
  // Texts are drawn with their HTML references decoded; somebody who types one sees what they typed.
  const typed = keywords?.replaceAll('&', '&amp;');
  return (
    <View style={styles.column} testID="SearchNoResults">
      <Typography type="h3" weight="bold" accessibilityRole="header">
        {t('search.noResults')}
      </Typography>
      <Typography type="body1" style={styles.reason}>
        {typed ? t('search.couldNotFind', { keywords: typed }) : t('search.couldNotMatchCriteria')}
      </Typography>
    </View>
  );
}

const styles = StyleSheet.create({
  column: { flex: 1, justifyContent: 'center', paddingHorizontal: GUTTER_HORIZONTAL },
  reason: { marginTop: 10 },
});
