// not built yet: the sheet that chooses a talk's subtitles.
export const SubtitlePicker = () => null;
