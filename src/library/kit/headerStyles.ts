import { StyleSheet } from 'react-native';
import { GUTTER_HORIZONTAL } from '@/ui/metrics';

/** The head of every list of the Library. */
export const libraryTabHeaderStyles = StyleSheet.create({
  container: { marginTop: 12, marginBottom: 0, gap: 16 },
  title: { marginHorizontal: GUTTER_HORIZONTAL },
});
export const LIBRARY_TAB_HEADER_TITLE_TYPE = 'h1';
