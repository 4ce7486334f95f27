import { AT_REST, type MediaReports, type PlayerSettings } from './elementPlayer';
import { takePreparedSeat } from './preparedSeat';
import { createSeat, leaveSeat, type Seat } from './seat';
import type { SideLoadedTextTrack, VideoViewProps } from './types';

interface Stage {
  /** Where the elements stand on the page. */
  readonly host: HTMLElement;
  readonly tag: 'video' | 'audio';
  /** Of the element that is seen or heard, and of no other. */
  readonly testID?: string;
}

const FRAME = 'position: absolute; width: 100%; height: 100%; object-fit: contain;';
/** Behind the other one, and all but transparent: a picture that is wholly hidden would first have to be drawn. */
const WAITING = 'z-index: -1; opacity: 0.01;';

const LONGEST_WAIT_MS = 250; // for a picture that doesn't come
const HEAD_START_MS = 100;
const NEAR_END_MS = 600; // more than passes between two reports of progress
const AHEAD_SEC = 6; // one piece of the stream, or two: enough to begin at once

/** Calls back once the picture moves, also more than once, and at once where nobody sees one. */
function whenMoving(element: HTMLMediaElement, then: () => void): void {
  if (document.hidden || !(element instanceof HTMLVideoElement)) {
    then();
    return;
  }
  element.requestVideoFrameCallback(() => setTimeout(then));
  setTimeout(then, LONGEST_WAIT_MS);
}

/**
 * Plays one source after another without a gap: while one element plays, a second one gets the queued source ready,
 * unseen and unheard, and takes its place at the end.
 */
export function createElementDeck(
  { host, tag, testID }: Stage,
  reports: () => MediaReports & Pick<VideoViewProps, 'onQueueAdvanced'>,
) {
  let settings = AT_REST;
  let current = seatOnStage();
  let next: Seat | undefined;
  let ended: Seat | undefined;
  /** Plays already, but nobody was told that the deck went on to it. */
  let untold: Seat | undefined;
  let headStart: ReturnType<typeof setTimeout> | undefined;
  let hasHeadStart = false;
  show(current);

  /** Only who is seen or heard is listened to. */
  function seatOnStage(seat = createSeat(tag)): Seat {
    const { element } = seat;
    element.style.cssText = FRAME + WAITING;
    host.append(element);
    seat.listen(() => {
      if (element !== current.element) return {};
      tellAdvance();
      return {
        ...reports(),
        onProgress(progress) {
          giveHeadStart();
          reports().onProgress?.(progress);
        },
        onEnd: next?.player.isReady() ? advance : reports().onEnd,
      };
    });
    return seat;
  }

  /** Between its start and its first picture an element needs a moment for its sound, which nobody shall wait for. */
  function giveHeadStart() {
    clearTimeout(headStart);
    const { currentTime, duration, playbackRate } = current.element;
    const leftMs = ((duration - currentTime) / playbackRate) * 1000;
    if (leftMs < NEAR_END_MS && !settings.paused && tag === 'video' && next?.player.isReady()) {
      if (hasHeadStart) return;
      headStart = setTimeout(() => {
        hasHeadStart = true;
        next?.player.set({ ...settings, muted: true });
      }, leftMs - HEAD_START_MS);
    } else if (hasHeadStart) {
      // Somebody paused, or went back from the end.
      hasHeadStart = false;
      next?.player.set(AT_REST);
      next?.player.seek(0);
    }
  }

  function forgetHeadStart() {
    clearTimeout(headStart);
    hasHeadStart = false;
  }

  function show({ element }: Seat) {
    element.style.cssText = FRAME;
    if (testID) element.dataset.testid = testID;
  }

  function dropEnded() {
    leaveSeat(ended);
    ended = undefined;
  }

  function dropNext() {
    forgetHeadStart();
    leaveSeat(next);
    next = undefined;
  }

  function advance() {
    if (!next?.uri) return;
    forgetHeadStart();
    ended = current;
    current = next;
    next = undefined;
    show(current);
    current.player.set(settings);
    // The end of the last one was long in coming.
    if (current.element.currentTime * 1000 > NEAR_END_MS) current.player.seek(0);
    ended.element.style.visibility = 'hidden';
    delete ended.element.dataset.testid;
    // Clearing up takes longer than a picture lasts.
    setTimeout(dropEnded);
    untold = current;
    // Whoever is told has much to draw, which would hold up the first picture.
    whenMoving(current.element, tellAdvance);
  }

  function tellAdvance() {
    if (!untold) return;
    const { element, player, uri = '' } = untold;
    untold = undefined;
    reports().onQueueAdvanced?.({ uri, durationSec: Number.isFinite(element.duration) ? element.duration : 0 });
    player.takeOver();
  }

  function load(uri: string) {
    dropNext();
    untold = undefined;
    const prepared = tag === 'video' ? takePreparedSeat(uri) : undefined;
    if (!prepared) {
      current.uri = uri;
      void current.player.load(uri);
      return;
    }
    leaveSeat(current);
    current = seatOnStage(prepared);
    show(current);
    current.player.set(settings);
    void current.player.joinLate();
  }

  return {
    load,
    /** As `load`, but leaves alone what the deck already went on to. */
    follow(uri: string) {
      if (uri !== current.uri) load(uri);
    },
    queueNext(uri: string, tracks: readonly SideLoadedTextTrack[] = []) {
      dropNext();
      dropEnded();
      next = seatOnStage();
      next.uri = uri;
      next.player.layBeside(tracks);
      void next.player.load(uri, { aheadSec: AHEAD_SEC });
    },
    clearQueue: dropNext,
    seek: (timeSec: number) => current.player.seek(timeSec),
    set(wanted: PlayerSettings) {
      settings = wanted;
      current.player.set(wanted);
      giveHeadStart();
    },
    layBeside: (tracks: readonly SideLoadedTextTrack[]) => current.player.layBeside(tracks),
    close() {
      untold = undefined;
      dropNext();
      dropEnded();
      leaveSeat(current);
    },
  };
}

export type ElementDeck = ReturnType<typeof createElementDeck>;
