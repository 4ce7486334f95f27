import type { Observable } from '../observable';

/** The height that the keyboard covers; 0 when hidden. */
export interface Keyboard extends Observable<number> {
  dismiss(): void;
}
