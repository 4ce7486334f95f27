import type { TextStyle } from 'react-native';

export interface Fonts {
  /** Makes the family "Inter" known in every weight that the type scale uses. */
  registerFonts(): void;
  /** The style to draw at the user's text size, where the system does not enlarge text by itself. */
  scaleText(style: TextStyle, fontScale: number): TextStyle;
}
