import type { DubbedStreams } from '@/data/dubbing/languages';
import { setter, type VideoSession } from './VideoSession';

/** In which language the talk is heard. */
export interface DubbedAudio {
  readonly hasDubbedStreams: boolean;
  readonly dubbedStreams: DubbedStreams | undefined;
  /** Languages of the dubbed streams, sorted. */
  readonly availableLanguages: readonly string[];
  readonly selectedLanguage: string | undefined;
  readonly originalLanguage: string;
  /** Dubbed audio is heard now. */
  readonly vocariEnabled: boolean;
  /** Nobody ever chose dubbed audio, or against it. */
  readonly isVocariFirstTime: boolean;
  switchLanguage(code: string): void;
  toggleVocari(isOn: boolean): void;
  commitLanguage(code: string): void;
  readonly isSwitchingLanguage: boolean;
  setIsSwitchingLanguage(isSwitching: boolean): void;
  /** Where the talk's subtitles are listed. */
  readonly subtitlesMetadataUrl: string | undefined;
  /** `source`, or the stream in the chosen language. */
  readonly sourceUrl: string | undefined;
  setVocariAnalyticsGetter(getter: (() => Readonly<Record<string, unknown>>) | undefined): void;
}

// not built yet: changing the spoken language while a talk plays.
export const createDubbedAudio = ({ ui }: VideoSession): DubbedAudio => ({
  hasDubbedStreams: false,
  dubbedStreams: undefined,
  availableLanguages: [],
  selectedLanguage: undefined,
  originalLanguage: 'en',
  vocariEnabled: false,
  isVocariFirstTime: true,
  switchLanguage: () => {},
  toggleVocari: () => {},
  commitLanguage: () => {},
  isSwitchingLanguage: false,
  setIsSwitchingLanguage: setter(ui, 'isSwitchingLanguage'),
  subtitlesMetadataUrl: undefined,
  sourceUrl: undefined,
  setVocariAnalyticsGetter: () => {},
});
