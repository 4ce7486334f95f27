import { createSource } from '../observable';
import { page } from '../page';
import { recordCall } from '../testConsole';
import { setFullScreen } from './fullScreen';
import { measures } from './measures.web';
import type { Orientation, Screen, ScreenMeasures } from './types';

/** A window has no sides to turn to: the wider one is told as turned left. */
const read = ({ width, height }: ScreenMeasures): Orientation => (width > height ? 'landscape-left' : 'portrait');

const orientation = createSource<Orientation>(read(measures.current()));
measures.subscribe((now) => orientation.set(read(now)));

export const screen: Screen = {
  current: measures.current,
  subscribe: measures.subscribe,
  orientation: {
    current: orientation.current,
    subscribe: orientation.subscribe,
    async lock(to) {
      recordCall('screen', 'lock', [to]);
      if (!page || page.parent === page) return setFullScreen(to === 'landscape-left');
      // A page can't turn itself, but the device page around it can.
      const orientationLock = to === 'landscape-left' ? 'landscape' : to;
      page.parent.postMessage({ orientationLock }, page.location.origin);
    },
  },
};
