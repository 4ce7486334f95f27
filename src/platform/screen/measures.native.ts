import { Dimensions } from 'react-native';
import { initialWindowMetrics } from 'react-native-safe-area-context';
import { createSource } from '../observable';
import type { Insets, ScreenMeasures } from './types';

const NONE: Insets = { top: 0, right: 0, bottom: 0, left: 0 };

function read(insets: Insets): ScreenMeasures {
  const { width, height, fontScale, scale } = Dimensions.get('window');
  return { width, height, insets, fontScale, pixelRatio: scale };
}

export const measures = createSource<ScreenMeasures>(read(initialWindowMetrics?.insets ?? NONE));
Dimensions.addEventListener('change', () => measures.set(read(measures.current().insets)));

/** The insets are known only to views; the app's outermost one hands them on. */
export function setInsets({ top, right, bottom, left }: Insets): void {
  measures.set(read({ top, right, bottom, left }));
}
