// not built yet: the sheet that chooses the language of the dubbed audio.
export const VocariLanguagePicker = () => null;
