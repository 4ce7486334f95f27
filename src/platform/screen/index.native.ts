import * as ScreenOrientation from 'expo-screen-orientation';
import { createSource } from '../observable';
import { measures } from './measures.native';
import type { Orientation, Screen } from './types';

const { Orientation: Device, OrientationLock } = ScreenOrientation;

// The library names the sides the other way round: a phone whose top was turned to the left is its LANDSCAPE_RIGHT.
const LOCKS = {
  portrait: OrientationLock.PORTRAIT_UP,
  landscape: OrientationLock.LANDSCAPE,
  'landscape-left': OrientationLock.LANDSCAPE_RIGHT,
  all: OrientationLock.DEFAULT,
};

function read(orientation: ScreenOrientation.Orientation): Orientation {
  if (orientation === Device.LANDSCAPE_RIGHT) return 'landscape-left';
  if (orientation === Device.LANDSCAPE_LEFT) return 'landscape-right';
  if (orientation === Device.PORTRAIT_DOWN) return 'portrait-upside-down';
  return 'portrait';
}

const { width, height } = measures.current();
const orientation = createSource<Orientation>(width > height ? 'landscape-left' : 'portrait');
ScreenOrientation.getOrientationAsync().then(
  (now) => orientation.set(read(now)),
  () => {},
);
ScreenOrientation.addOrientationChangeListener((event) => orientation.set(read(event.orientationInfo.orientation)));

export const screen: Screen = {
  current: measures.current,
  subscribe: measures.subscribe,
  orientation: {
    current: orientation.current,
    subscribe: orientation.subscribe,
    lock: (to) => ScreenOrientation.lockAsync(LOCKS[to]).catch(() => {}),
  },
};
