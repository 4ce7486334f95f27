import { Asset } from 'expo-asset';
import type { TextStyle } from 'react-native';
import type { Fonts } from './types';

const FACES: readonly (readonly [weight: number, style: 'normal' | 'italic', file: number])[] = [
  [300, 'normal', require('@expo-google-fonts/inter/300Light/Inter_300Light.ttf')],
  [400, 'normal', require('@expo-google-fonts/inter/400Regular/Inter_400Regular.ttf')],
  [400, 'italic', require('@expo-google-fonts/inter/400Regular_Italic/Inter_400Regular_Italic.ttf')],
  [500, 'normal', require('@expo-google-fonts/inter/500Medium/Inter_500Medium.ttf')],
  [600, 'normal', require('@expo-google-fonts/inter/600SemiBold/Inter_600SemiBold.ttf')],
  [700, 'normal', require('@expo-google-fonts/inter/700Bold/Inter_700Bold.ttf')],
  [900, 'normal', require('@expo-google-fonts/inter/900Black/Inter_900Black.ttf')],
];

const SCALED = ['fontSize', 'lineHeight', 'letterSpacing'] as const satisfies readonly (keyof TextStyle)[];

const fonts = {
  registerFonts() {
    // The browser fetches a face only when some text first uses it.
    for (const [weight, style, file] of FACES) {
      const source = `url("${Asset.fromModule(file).uri}") format("truetype")`;
      document.fonts.add(new FontFace('Inter', source, { weight: String(weight), style, display: 'swap' }));
    }
  },
  scaleText(style, fontScale) {
    if (fontScale === 1) return style;
    const scaled: TextStyle = { ...style };
    for (const key of SCALED) {
      const value = scaled[key];
      if (typeof value === 'number') scaled[key] = value * fontScale;
    }
    return scaled;
  },
} satisfies Fonts;

export const { registerFonts, scaleText } = fonts;
