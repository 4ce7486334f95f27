import type { GestureResponderEvent, PressableProps } from 'react-native';

export interface Press {
  /** A finger that drags presses nothing, wherever it lets go. To be called once it is known to drag. */
  cancel(): void;
  /** What a button needs so that a finger which lands this far beside it still presses it. */
  reach(slop: PressableProps['hitSlop']): Pick<PressableProps, 'hitSlop'>;
  /**
   * One press, one control: whatever takes the place of a control that was pressed takes no press for a moment. To be
   * called with each press that may have such an effect, before it is answered.
   */
  note(event: GestureResponderEvent): void;
  /** Nothing takes a press for so long. To be called when something comes under the finger by itself. */
  rest(forMs: number): void;
  /** When somebody last touched the app, turned the wheel or pressed a key, by `performance.now`. */
  touchedAt(): number;
}
