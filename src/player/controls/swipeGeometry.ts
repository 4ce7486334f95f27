// not built yet: the frames between which the player moves.

/** What the bar above the tabs covers of a screen, in pixels. */
export const MINI_HEIGHT = 67;
