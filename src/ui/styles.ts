// The one place from which screens take their tokens.
import { StyleSheet } from 'react-native';
import { appStylesheet } from './appStyles';
import { fontStylesheet } from './fontStyles';

export { appStyles } from './appStyles';
export { colors } from './colors';
export { fontStyles, fontStyles as fonts } from './fontStyles';
export { metrics } from './metrics';

/** Every shared style and every style of the type scale, by name. */
export const globalStyles = StyleSheet.create({
  ...appStylesheet,
  ...fontStylesheet,
});

export default globalStyles;
