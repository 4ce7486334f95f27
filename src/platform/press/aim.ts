interface Place {
  readonly x: number;
  readonly y: number;
  /** By the clock of the device's touches, in milliseconds: a busy app hears of a tap late. */
  readonly at: number;
}

/** Where a finger came down, and on what. */
export interface Touch<Element> extends Place {
  readonly target: Element;
}

interface Pressed<Element> extends Place {
  /** Whether it still lies where it was pressed, as far as this touch can tell. */
  readonly isThere: (touch: Touch<Element>) => boolean;
}

/** As long as a page moves in, and longer than between the taps of a double tap. */
const AIM_MS = 350;
/** How far apart, in layout units, the taps of a double tap land. */
const STRAY = 24;

/** Tells the presses that were aimed at what they hit from those that hit it because it has just come under the finger. */
export function createAim<Element>() {
  let pressed: Pressed<Element> | undefined;
  let restsUntil = 0;
  return {
    note(press: Pressed<Element>): void {
      pressed = press;
    },
    rest(forMs: number): void {
      restsUntil = performance.now() + forMs;
    },
    isMissed(touch: Touch<Element>, now = performance.now()): boolean {
      if (now < restsUntil) return true;
      if (!pressed || touch.at - pressed.at > AIM_MS) return false;
      return Math.hypot(touch.x - pressed.x, touch.y - pressed.y) <= STRAY && !pressed.isThere(touch);
    },
  };
}
