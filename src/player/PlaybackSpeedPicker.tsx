// not built yet: the sheet that chooses how fast a talk plays.
export const PlaybackSpeedPicker = () => null;
