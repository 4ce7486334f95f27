export interface Press {
  /** A finger that drags presses nothing, wherever it lets go. To be called once it is known to drag. */
  cancel(): void;
}
