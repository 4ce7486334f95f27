import { SCREEN_HEIGHT } from './constants';

/** A height in layout units, or a text such as "92%" of the window's height. */
export type SnapPoint = number | string;

export function parseSnapPoint(point: SnapPoint, windowHeight: number = SCREEN_HEIGHT): number {
  return typeof point === 'number' ? point : (windowHeight * Number.parseFloat(point)) / 100;
}
