import { SCREEN_HEIGHT } from './constants';

/** A height in layout units, or a text such as "92%" of the window's height. */
export type SnapPoint = number | string;

export function parseSnapPoint(point: SnapPoint): number {
  return typeof point === 'number' ? point : (SCREEN_HEIGHT * Number.parseFloat(point)) / 100;
}
