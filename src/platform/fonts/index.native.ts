import type { Fonts } from './types';

const fonts = {
  // The faces are part of the app's package, as one family with its weights (see app.json).
  registerFonts() {},
  scaleText: (style, _fontScale) => style,
} satisfies Fonts;

export const { registerFonts, scaleText } = fonts;
