import { create } from 'zustand';

interface VideoPickers {
  readonly showSubtitlePicker: boolean;
  readonly showPlaybackSpeedPicker: boolean;
  readonly showVocariLanguagePicker: boolean;
  setShowSubtitlePicker(isShown: boolean): void;
  setShowPlaybackSpeedPicker(isShown: boolean): void;
  setShowVocariLanguagePicker(isShown: boolean): void;
}

/** Which sheets stand open over the player. Their buttons, they themselves and what gives way to them share nothing else. */
export const useVideoPickerStore = create<VideoPickers>()((set) => ({
  showSubtitlePicker: false,
  showPlaybackSpeedPicker: false,
  showVocariLanguagePicker: false,
  setShowSubtitlePicker: (showSubtitlePicker) => set({ showSubtitlePicker }),
  setShowPlaybackSpeedPicker: (showPlaybackSpeedPicker) => set({ showPlaybackSpeedPicker }),
  setShowVocariLanguagePicker: (showVocariLanguagePicker) => set({ showVocariLanguagePicker }),
}));

export const closePickers = (): void =>
  useVideoPickerStore.setState({
    showSubtitlePicker: false,
    showPlaybackSpeedPicker: false,
    showVocariLanguagePicker: false,
  });

/** Whether one of them covers the player and the screens. */
export const useIsPickerOpen = (): boolean =>
  useVideoPickerStore(
    (state) => state.showSubtitlePicker || state.showPlaybackSpeedPicker || state.showVocariLanguagePicker,
  );
