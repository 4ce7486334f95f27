interface Size {
  readonly width: number;
  readonly height: number;
}

/** The picture in its page: as wide as the window, but no more than half as high, so that there is a page below it. */
export function pictureSizeIn(window: Size): Size {
  // An even width stands in the middle without a seam at its sides.
  const width = Math.min(window.width, 2 * Math.floor((window.height * 4) / 9));
  return { width, height: (width * 9) / 16 };
}
