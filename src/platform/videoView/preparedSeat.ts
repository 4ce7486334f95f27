import { isHls } from './elementPlayer';
import { createSeat, leaveSeat, type Seat } from './seat';
import type { VideoStart } from './types';

/** With the first picture of the video that will probably be asked for next. */
let prepared: Seat | undefined;

/**
 * Behind the page, and all but transparent. Off the page its first picture would have to be drawn when it is wanted, which
 * takes longer than all the rest.
 */
const BEHIND_PAGE = 'position: fixed; top: 0; left: 0; width: 100%; z-index: -1; opacity: 0.01; pointer-events: none;';

/** Returns the way to call it off; that leaves alone a video that was asked for meanwhile. */
export function prepareSeat({ uri, startSec }: VideoStart): () => void {
  // The browser would load as much of a file as it likes.
  if (!isHls(uri)) return () => {};
  const seat = createSeat('video');
  seat.uri = uri;
  void seat.player.load(uri, { startSec });
  leaveSeat(prepared);
  prepared = seat;
  seat.element.style.cssText = BEHIND_PAGE;
  seat.element.ariaHidden = 'true';
  document.body.append(seat.element);
  return () => {
    if (prepared !== seat) return;
    leaveSeat(prepared);
    prepared = undefined;
  };
}

/** The prepared element, once, if it has this video. */
export function takePreparedSeat(uri: string): Seat | undefined {
  if (prepared?.uri !== uri || prepared.player.hasFailed()) return undefined;
  const seat = prepared;
  seat.element.ariaHidden = null;
  prepared = undefined;
  return seat;
}
