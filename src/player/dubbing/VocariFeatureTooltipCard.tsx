interface Props {
  /** Where the player stands in its page, in screen coordinates. */
  readonly frame: { readonly x: number; readonly y: number; readonly width: number; readonly height: number };
}

// not built yet: tells once what dubbed audio is.
export const VocariFeatureTooltipCard = (_: Props) => null;
