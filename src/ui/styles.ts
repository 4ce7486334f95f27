// The one place from which screens take their tokens.
import { StyleSheet, type TextStyle } from 'react-native';
import { type appStyles, appStylesheet } from './appStyles';
import { type FontStyleName, fontStylesheet } from './fontStyles';

export { appStyles } from './appStyles';
export { colors } from './colors';
export { fontStyles, fontStyles as fonts } from './fontStyles';
export { metrics } from './metrics';

/** Every shared style and every style of the type scale, by name. */
export const globalStyles = StyleSheet.create<Record<keyof typeof appStyles | FontStyleName, TextStyle>>({
  ...appStylesheet,
  ...fontStylesheet,
});

export default globalStyles;
