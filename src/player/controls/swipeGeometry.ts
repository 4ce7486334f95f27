import type { Frame } from '../session/types';
// Where the player stands, how it follows a finger and what a release means. Both players swipe by these rules.
// Functions marked as worklets also run on the UI thread.

export const MINI_BOX_WIDTH = 120;
/** What screens keep free for the mini player. */
export const MINI_HEIGHT = 67;
/** A swipe counts from half of the way on, and never needs more than this many px. */
export const COMMIT_FRACTION = 0.5;
export const COMMIT_DISTANCE_MAX = 90;

const HEIGHT_BY_WIDTH = 9 / 16;
const MINI_BOX_HEIGHT = MINI_BOX_WIDTH * HEIGHT_BY_WIDTH;

/** The two places of the picture, in screen coordinates: under the header, and at the start of the bar above the tabs. */
export interface MorphFrames {
  readonly inline: Frame;
  readonly mini: Frame;
}

export interface MorphTransform {
  readonly translateX: number;
  readonly translateY: number;
  readonly scale: number;
}

type SwipeMode = 'normal' | 'mini';

export type SwipeRelease = 'revert' | 'next' | 'closeBack' | 'close' | 'toMini' | 'toInline';

export interface SwipeReleaseInput {
  readonly mode: SwipeMode;
  readonly axis: 'x' | 'y';
  /** How far the finger went, in px: to the right and down. */
  readonly dx: number;
  readonly dy: number;
  /** The whole way of a swipe to the side. */
  readonly width: number;
  /** The whole way between the two frames. */
  readonly path: number;
  readonly hasNext?: boolean;
}

export interface SwipeHandlers {
  setSource(source: undefined): void;
  closeAndBack(): void;
  goToNext(): void;
  setPlayerMode(mode: 'mini'): void;
  goToInline(): void;
}

export type FullscreenRelease = 'exitInline' | 'toMini' | 'next' | 'close' | 'none';

export interface FullscreenHandlers {
  exitFullscreen(): void;
  toMini(): void;
  advance(): void;
  closeAfterExit(): void;
}

export interface CloseToBackHandlers {
  exitFullscreen(mode: 'normal'): void;
  unmountPlayer(): void;
  goBack(): void;
}

function between0And1(value: number): number {
  'worklet';
  return Math.min(Math.max(value, 0), 1);
}

export function commitThreshold(wholeWay: number): number {
  'worklet';
  return Math.min(Math.abs(wholeWay) * COMMIT_FRACTION, COMMIT_DISTANCE_MAX);
}

/** The picture doesn't follow to the left while nothing comes next. */
export function clampInlineDragX(dx: number, hasNext: boolean): number {
  'worklet';
  return hasNext ? dx : Math.max(0, dx);
}

/** The player pales with the way it was dragged aside, down to 0.6. */
export function fadeOf(dragX: number): number {
  'worklet';
  return 1 - Math.min(Math.abs(dragX) / 400, 0.4);
}

/** 0 in the inline frame, 1 in the mini frame. */
export function morphProgressForDrag(mode: SwipeMode, dy: number, path: number): number {
  'worklet';
  const rest = mode === 'mini' ? 1 : 0;
  return path <= 0 ? rest : between0And1(rest + dy / path);
}

export function computeMorphFrames({
  windowWidth,
  windowHeight,
  headerHeight,
  tabsHeight,
  isRTL,
  miniLeft = 0,
  picture = { width: windowWidth, height: windowWidth * HEIGHT_BY_WIDTH },
}: {
  readonly windowWidth: number;
  readonly windowHeight: number;
  readonly headerHeight: number;
  readonly tabsHeight: number;
  readonly isRTL: boolean;
  readonly miniLeft?: number;
  /** Its size in the page; as wide as the window when absent. */
  readonly picture?: Pick<Frame, 'width' | 'height'>;
}): MorphFrames {
  return {
    inline: { x: (windowWidth - picture.width) / 2, y: Math.max(0, headerHeight), ...picture },
    mini: {
      x: isRTL ? windowWidth - MINI_BOX_WIDTH - miniLeft : miniLeft,
      y: Math.max(0, windowHeight - tabsHeight - MINI_BOX_HEIGHT),
      width: MINI_BOX_WIDTH,
      height: MINI_BOX_HEIGHT,
    },
  };
}

/**
 * The pace of the way between the two places. In a browser the first frame may have begun before the animation that it
 * shows: the picture stays where it is then.
 */
export function glide(part: number): number {
  'worklet';
  if (part <= 0) return 0;
  return part < 0.5 ? 2 * part * part : 1 - 2 * (1 - part) * (1 - part);
}

const centreX = ({ x, width }: Frame) => x + width / 2;
const centreY = ({ y, height }: Frame) => y + height / 2;

/** Moves and scales the inline frame, about its centre, towards the mini frame. */
export function morphTransformAt(progress: number, { inline, mini }: MorphFrames): MorphTransform {
  const part = between0And1(progress);
  return {
    translateX: (centreX(mini) - centreX(inline)) * part,
    translateY: (centreY(mini) - centreY(inline)) * part,
    scale: 1 + (mini.width / inline.width - 1) * part,
  };
}

export const verticalPath = ({ inline, mini }: MorphFrames): number => Math.abs(centreY(mini) - centreY(inline));

/** Which swipes are on: none while the seek bar is dragged. */
export const resolveSwipeGestureEnabled = (isFull: boolean, isScrubbing: boolean) => ({
  inline: !isScrubbing && !isFull,
  fullscreen: !isScrubbing && isFull,
});

export function resolveSwipeRelease({ mode, axis, dx, dy, width, path, hasNext }: SwipeReleaseInput): SwipeRelease {
  'worklet';
  if (axis === 'x') {
    if (Math.abs(dx) < commitThreshold(width)) return 'revert';
    if (mode !== 'normal') return 'close';
    if (dx >= 0) return 'closeBack';
    return hasNext === false ? 'revert' : 'next';
  }
  if (Math.abs(dy) < commitThreshold(path)) return 'revert';
  if (mode === 'normal') return dy > 0 ? 'toMini' : 'revert';
  return dy < 0 ? 'toInline' : 'revert';
}

export function dispatchRelease(release: SwipeRelease, handlers: SwipeHandlers): void {
  if (release === 'close') handlers.setSource(undefined);
  if (release === 'closeBack') handlers.closeAndBack();
  if (release === 'next') handlers.goToNext();
  if (release === 'toMini') handlers.setPlayerMode('mini');
  if (release === 'toInline') handlers.goToInline();
}

export function shouldExitFullscreen(dy: number, threshold: number): boolean {
  'worklet';
  return dy <= -threshold;
}

export function resolveFullscreenRelease(dx: number, dy: number, threshold: number): FullscreenRelease {
  'worklet';
  if (Math.abs(dy) >= Math.abs(dx)) {
    if (shouldExitFullscreen(dy, threshold)) return 'exitInline';
    return dy >= threshold ? 'toMini' : 'none';
  }
  if (Math.abs(dx) < threshold) return 'none';
  return dx > 0 ? 'close' : 'next';
}

export function dispatchFullscreenRelease(release: FullscreenRelease, handlers: FullscreenHandlers): void {
  if (release === 'exitInline') handlers.exitFullscreen();
  if (release === 'toMini') handlers.toMini();
  if (release === 'next') handlers.advance();
  if (release === 'close') handlers.closeAfterExit();
}

/** Full screen ends at once, the player only when the device has turned back: its page would flash up otherwise. */
export function closeFullscreenToBack(
  { exitFullscreen, unmountPlayer, goBack }: CloseToBackHandlers,
  delayMs: number,
  schedule: (run: () => void, delayMs: number) => void = setTimeout,
): void {
  exitFullscreen('normal');
  schedule(() => {
    unmountPlayer();
    goBack();
  }, delayMs);
}
