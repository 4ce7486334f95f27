import { StyleSheet } from 'react-native';
import { APP_WIDTH, GUTTER_HORIZONTAL } from '@/ui/metrics';

/** On a narrow phone the longest Greek words would be broken at the usual size. */
const narrowTitle = APP_WIDTH < 390 && { fontSize: APP_WIDTH / 9 };

/** The head of every list of the Library. */
export const libraryTabHeaderStyles = StyleSheet.create({
  container: { marginTop: 12, marginBottom: 0, gap: 16 },
  title: { marginHorizontal: GUTTER_HORIZONTAL, ...narrowTitle },
});
export const LIBRARY_TAB_HEADER_TITLE_TYPE = 'h1';
