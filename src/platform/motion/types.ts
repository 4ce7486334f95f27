export interface Motion {
  /** Pages come without a movement, as the user has asked the device. */
  isReduced(): boolean;
}
