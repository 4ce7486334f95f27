import { Keyboard, TextInput, type ViewProps } from 'react-native';
import { createAim, type Touch } from './aim';
import type { Press } from './types';

const aim = createAim<Node>();
let touchedAt = 0;

/** Between a place and the next point of a view. */
function distance(view: Element, { x, y }: Pick<Touch<Node>, 'x' | 'y'>): number {
  const { left, right, top, bottom } = view.getBoundingClientRect();
  return Math.hypot(Math.max(left - x, 0, x - right), Math.max(top - y, 0, y - bottom));
}

export const press: Press = {
  /** The gesture library takes the touch away from the button by itself. */
  cancel: () => {},
  reach: (hitSlop) => ({ hitSlop }),
  note({ nativeEvent, currentTarget }) {
    const { pageX: x, pageY: y, timestamp: at } = nativeEvent;
    if (x === undefined) return; // a screen reader's press
    const control = currentTarget as unknown as Element;
    const reach = distance(control, { x, y });
    // What was hit in its place covers it. Who hits something beside it means that.
    const isThere = (touch: Touch<Node>) =>
      control.contains(touch.target) || (distance(control, { x, y }) <= reach && distance(control, touch) > reach);
    aim.note({ x, y, at, isThere });
  },
  rest: aim.rest,
  touchedAt: () => touchedAt,
};

const { currentlyFocusedInput } = TextInput.State;
const TELL_MS = 50; // until a text field has told that it took the focus, which it does without asking
let focused = currentlyFocusedInput();

/** For the outermost view: it takes the touches that missed what they were aimed at. */
export const missedTouches: ViewProps = {
  onStartShouldSetResponderCapture({ target, nativeEvent: { pageX: x, pageY: y, timestamp: at } }) {
    touchedAt = performance.now();
    return aim.isMissed({ target: target as unknown as Node, x, y, at });
  },
  onResponderGrant() {
    focused = currentlyFocusedInput();
  },
  onResponderRelease({ target }) {
    setTimeout(() => {
      const field = currentlyFocusedInput();
      // A page that has just come may have given another one the focus.
      const isHit = (field as unknown as Node | null)?.contains(target as unknown as Node);
      if (field !== focused && isHit) Keyboard.dismiss();
    }, TELL_MS);
  },
};
