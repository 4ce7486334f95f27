import type { PressableProps } from 'react-native';

export interface Press {
  /** A finger that drags presses nothing, wherever it lets go. To be called once it is known to drag. */
  cancel(): void;
  /** What a button needs so that a finger which lands this far beside it still presses it. */
  reach(slop: PressableProps['hitSlop']): Pick<PressableProps, 'hitSlop'>;
}
