import type { Observable } from '../observable';

export interface Insets {
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
  readonly left: number;
}

export interface ScreenMeasures {
  readonly width: number;
  readonly height: number;
  readonly insets: Insets;
  readonly fontScale: number;
  readonly pixelRatio: number;
}

export type Orientation = 'portrait' | 'landscape-left' | 'landscape-right' | 'portrait-upside-down';

export interface Screen extends Observable<ScreenMeasures> {
  readonly orientation: Observable<Orientation> & {
    /** "all" gives the choice back to the device. Never rejects: a device that can't lock stays as it is. */
    lock(to: 'portrait' | 'landscape' | 'landscape-left' | 'all'): Promise<void>;
  };
}
