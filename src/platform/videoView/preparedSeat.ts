import { AT_REST, isHls } from './elementPlayer';
import { createSeat, leaveSeat, type Seat } from './seat';
import type { PreparedVideo, VideoStart } from './types';

/** With the first picture of the video that will probably be asked for next. */
let prepared: Seat | undefined;

/**
 * Behind the page, and all but transparent. Off the page its first picture would have to be drawn when it is wanted, which
 * takes longer than all the rest.
 */
const BEHIND_PAGE = 'position: fixed; top: 0; left: 0; width: 100%; z-index: -1; opacity: 0.01; pointer-events: none;';

const LONGEST_WAIT_MS = 1_000; // for the view of a video that has begun

const NOTHING: PreparedVideo = { begin() {}, callOff() {} };

export function prepareSeat({ uri, startSec }: VideoStart): PreparedVideo {
  // The browser would load as much of a file as it likes.
  if (!isHls(uri)) return NOTHING;
  const seat = createSeat('video');
  seat.uri = uri;
  void seat.player.load(uri, { startSec });
  leaveSeat(prepared);
  prepared = seat;
  seat.element.style.cssText = BEHIND_PAGE;
  seat.element.ariaHidden = 'true';
  document.body.append(seat.element);
  function rest() {
    if (prepared !== seat) return;
    seat.player.set(AT_REST);
    seat.player.seek(0);
  }
  function callOff() {
    if (prepared !== seat) return;
    leaveSeat(prepared);
    prepared = undefined;
  }
  return {
    callOff,
    begin() {
      if (prepared !== seat || startSec) return;
      seat.player.set({ ...AT_REST, paused: false });
      // A view that is long in coming begins with it all the same.
      setTimeout(rest, LONGEST_WAIT_MS);
    },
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
