import { createSource } from '@/platform/observable';

/** Heights, in layout units. */
export interface ControlsCover {
  /** From the upper edge of the picture down to the end of the first row. */
  readonly topRow: number;
  /** Stands half-way between the two rows. */
  readonly playButton: number;
  /** From the lower edge up to the top of the row with the times and the seek bar. */
  readonly timeRow: number;
}

/** What the controls take of the picture; undefined while they can't be seen. Subtitles keep clear of it. */
export const controlsCover = createSource<ControlsCover | undefined>(undefined);
