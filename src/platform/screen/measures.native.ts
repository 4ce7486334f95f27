import { Dimensions } from 'react-native';
import { initialWindowMetrics, type Metrics } from 'react-native-safe-area-context';
import { createSource } from '../observable';
import type { Insets, ScreenMeasures } from './types';

const NONE: Insets = { top: 0, right: 0, bottom: 0, left: 0 };

/** A device rounds its sides differently from one report to the next. */
const ROUNDING = 0.01;

/** Android gives an app no window as narrow as this, except for a picture in picture. */
const PICTURE_SIDE = 200;

// Not the window's size: the app is drawn below the system's bars too, and before Android 15 that size leaves them out.
let { insets, frame: size }: Pick<Metrics, 'insets'> & { frame: Pick<Metrics['frame'], 'width' | 'height'> } =
  initialWindowMetrics ?? { insets: NONE, frame: Dimensions.get('screen') };

function read(): ScreenMeasures {
  const { fontScale, scale } = Dimensions.get('window');
  return { width: size.width, height: size.height, insets, fontScale, pixelRatio: scale };
}

export const measures = createSource<ScreenMeasures>(read());
Dimensions.addEventListener('change', () => measures.set(read()));

/** Where the app's outermost view lies: only that view knows, and hands it on. */
export function setArea({ insets: { top, right, bottom, left }, frame }: Metrics): void {
  // The talk alone is seen then, and what waits behind it shall be as it was left.
  if (Math.min(frame.width, frame.height) < PICTURE_SIDE) return;
  insets = { top, right, bottom, left };
  const isOther = Math.max(Math.abs(frame.width - size.width), Math.abs(frame.height - size.height)) > ROUNDING;
  if (isOther) size = frame;
  measures.set(read());
}
