/*
 * Decides which stream of a talk plays and carries out the user's choices of voice. The hook
 * writes the talk's streams and the stored preference into `session.dubbing`; `derive` joins them
 * with the loaded source, and `syncDubbedAudio` writes the result to the store. The operations
 * don't set the address themselves: they change the preference, cover the picture and report to
 * analytics, and the new address follows from the next sync.
 */
import { useEffect, useLayoutEffect } from 'react';
import { useStore } from 'zustand';
import { Analytics } from '@/analytics/Analytics';
import type { PlayerProperties } from '@/analytics/eventCatalogue';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { buildSetDubbedLanguagePayload, buildVocariTogglePayload, useVideoVocariData } from '@/data/dubbing/dubbedTalk';
import { type DubbedStreams, normalizeDubbedLanguageCode } from '@/data/dubbing/languages';
import { resolveStoredLanguage, useVocariLanguagePreference } from '@/data/dubbing/preference';
import { getCurrentLocale } from '@/i18n/runtime';
import { useVideoPickerStore } from '../videoPickerStore';
import { isLocalSource } from '../withinReach';
import { setter, update } from './storeFields';
import type { DubbedAudio, DubbingInputs, VideoPlayerUI, VideoSession } from './types';

/**
 * Both the key of a talk's own stream and the choice that means no dubbing.
 */
const ORIGINAL = 'en';
const SWITCH_MS = 4_000; // a stream that never comes must not leave the picture covered
/**
 * One shared list, so that a talk without voices yields the same reference each time and `update`
 * sees no change.
 */
const NO_LANGUAGES: readonly string[] = [];

/**
 * Holds until the hook has handed something over. As it isn't hydrated, no language is selected
 * and the source plays as it is.
 */
export const NO_DUBBING: DubbingInputs = {
  videoId: undefined,
  data: undefined,
  preference: {
    preferredLanguage: null,
    switchLanguage: () => {},
    vocariEnabled: false,
    isFirstTime: true,
    setVocariEnabled: () => {},
    isHydrated: false,
  },
};

/** What the player loads: the talk's own stream, or the one in the chosen language. */
export const playingUri = ({ source, sourceUrl }: Pick<VideoPlayerUI, 'source' | 'sourceUrl'>): string | undefined =>
  sourceUrl ?? source;

/** The stream for a choice. The loaded address may itself be a dubbed one. */
export function resolveDubbedSource(
  source: string | undefined,
  streams: DubbedStreams | undefined,
  isEnabled: boolean,
  language: string | null | undefined,
): string | undefined {
  if (!source || !streams) return source;
  // Recognises a loaded address as a dubbed one, so that turning dubbing off can lead back from
  // `fr` to `en` instead of staying where it is.
  const isDubbed = Object.entries(streams).some(([code, address]) => code !== ORIGINAL && address === source);
  const base = (isDubbed && streams[ORIGINAL]) || source;
  // With `fr` on, the `fr` address; with `ko` on and no such stream, the base. The original never
  // replaces an address that the list doesn't know.
  return (isEnabled && language && language !== ORIGINAL && streams[language]) || base;
}

type Derived = Pick<
  DubbedAudio,
  | 'hasDubbedStreams'
  | 'dubbedStreams'
  | 'availableLanguages'
  | 'selectedLanguage'
  | 'vocariEnabled'
  | 'isVocariFirstTime'
  | 'subtitlesMetadataUrl'
  | 'sourceUrl'
>;

function derive(state: VideoPlayerUI, { dubbing, following, missingVoice }: VideoSession): Derived {
  const { source, videoData } = state;
  const { videoId, data, preference } = dubbing;
  const { isHydrated, vocariEnabled, preferredLanguage } = preference;
  // The hook's data may still be about the former talk when a new one starts, so it counts only if
  // the ids match. A talk played from the device has the one voice that was kept.
  const isAboutThis = videoData?.videoId !== undefined && videoId === videoData.videoId && !isLocalSource(source);
  const known = isAboutThis ? data : undefined;
  const dubbedStreams = (known?.hasDubbedStreams && known.dubbedStreams) || undefined;
  const isSame = dubbedStreams === state.dubbedStreams;
  // The sorted list is kept while the streams are the same object; a new array at each pass would
  // count as a change and set off the next pass.
  const availableLanguages = isSame
    ? state.availableLanguages
    : dubbedStreams
      ? Object.keys(dubbedStreams).sort()
      : NO_LANGUAGES;
  const selectedLanguage =
    (isHydrated && resolveStoredLanguage(preferredLanguage, availableLanguages, getCurrentLocale())) || undefined;
  // Before the preference is loaded the streams are withheld, and the source plays unchanged.
  const streamFor = (isEnabled: boolean) =>
    resolveDubbedSource(source, isHydrated ? dubbedStreams : undefined, isEnabled, selectedLanguage);
  const wanted = streamFor(vocariEnabled);
  // For the address the order of cases matters. Without a talk there is none; while the source is
  // still the one left behind, the present address stays, so that the ended talk isn't loaded
  // again; a voice noted as missing gives way to the base stream. `vocariEnabled` tells what is in
  // effect: the preference may be on while this talk has no fitting language.
  return {
    hasDubbedStreams: Boolean(dubbedStreams),
    dubbedStreams,
    availableLanguages,
    selectedLanguage,
    vocariEnabled: vocariEnabled && selectedLanguage !== undefined && selectedLanguage !== ORIGINAL,
    isVocariFirstTime: preference.isFirstTime,
    subtitlesMetadataUrl: known?.subtitlesMetadataUrl ?? undefined,
    sourceUrl:
      videoData?.videoId === undefined
        ? undefined
        : source !== undefined && source === following.leftSource
          ? state.sourceUrl
          : wanted === missingVoice
            ? streamFor(false)
            : wanted,
  };
}

/**
 * Which stream plays, and all else that follows from the talk and from what is known of its voices. In the same turn as
 * each change of these: if the address lagged, the former talk's French stream would play under the new talk's name.
 */
export function syncDubbedAudio(session: VideoSession): void {
  const { ui } = session;
  const state = ui.getState();
  const derived = derive(state, session);
  // Writing here notifies the store's listeners, this function among them. The second pass derives
  // the same values, `update` finds nothing new, and so it ends. A pill frame belongs to the
  // address it was set under and goes in the same update.
  update(ui, { ...derived, ...(derived.sourceUrl !== state.sourceUrl && { vocariPillFrame: undefined }) });
}

export function createDubbedAudio(session: VideoSession): DubbedAudio {
  const { ui } = session;
  let switching: ReturnType<typeof setTimeout> | undefined;
  let describePlayer: (() => PlayerProperties) | undefined;

  const setIsSwitchingLanguage = (isSwitching: boolean) => {
    // The former timer must go first, or it would uncover a later change too early: with changes
    // at 0 s and 3 s the cover lasts until 7 s, not 4 s.
    clearTimeout(switching);
    setter(ui, 'isSwitchingLanguage')(isSwitching);
    if (isSwitching) switching = setTimeout(() => setIsSwitchingLanguage(false), SWITCH_MS);
  };
  /** The picture is covered, unless the choice leads to the stream that plays. A `newLanguage` is kept for other talks. */
  const choose = (isEnabled: boolean, language: string | undefined, newLanguage?: string) => {
    const { source, dubbedStreams, sourceUrl } = ui.getState();
    const wanted = resolveDubbedSource(source, dubbedStreams, isEnabled, language);
    // Choosing a voice that was found missing gives it another try.
    if (wanted === session.missingVoice) session.missingVoice = undefined;
    // Covered before the preference changes, since that may move the address at once.
    if (wanted !== sourceUrl) setIsSwitchingLanguage(true);
    const { switchLanguage, setVocariEnabled } = session.dubbing.preference;
    // The language goes before the switch: turned on first, the voice could start in the language
    // chosen earlier.
    if (newLanguage) switchLanguage(newLanguage);
    setVocariEnabled(isEnabled);
  };
  const logToggle = (state: boolean, previousState: boolean, dubbedLanguage = ORIGINAL) => {
    const payload = buildVocariTogglePayload({ base: describePlayer?.() ?? {}, state, previousState, dubbedLanguage });
    void Analytics.logVocariToggleEvent(payload);
  };

  return {
    hasDubbedStreams: false,
    dubbedStreams: undefined,
    availableLanguages: NO_LANGUAGES,
    selectedLanguage: undefined,
    originalLanguage: ORIGINAL,
    vocariEnabled: false,
    isVocariFirstTime: true,
    subtitlesMetadataUrl: undefined,
    sourceUrl: undefined,
    isSwitchingLanguage: false,
    setIsSwitchingLanguage,
    setVocariAnalyticsGetter(getter) {
      describePlayer = getter;
    },

    switchLanguage(code) {
      // With no change of language, no new stream would come to lift the cover, and it would stay
      // until the timer ends.
      if (code === ui.getState().selectedLanguage) return;
      setIsSwitchingLanguage(true);
      session.dubbing.preference.switchLanguage(code);
    },

    toggleVocari(isOn) {
      // Read before `choose`, which may change the store at once; the report needs the state from
      // before.
      const { selectedLanguage, availableLanguages, vocariEnabled: wasOn, ...state } = ui.getState();
      if (!isOn) {
        choose(false, selectedLanguage);
        logToggle(false, wasOn);
        return;
      }
      const { isFirstTime } = session.dubbing.preference;
      if (!isFirstTime && selectedLanguage && selectedLanguage !== ORIGINAL) {
        choose(true, selectedLanguage);
        logToggle(true, wasOn, selectedLanguage);
        return;
      }
      const appLanguage = normalizeDubbedLanguageCode(getCurrentLocale());
      // The app's language can't be used, so nothing is turned on or reported yet; the user picks
      // from the sheet, unless the tooltip card is showing.
      if (!appLanguage || appLanguage === ORIGINAL || !availableLanguages.includes(appLanguage)) {
        if (!state.isVocariFeatureTooltipCardVisible) {
          useVideoPickerStore.getState().setShowVocariLanguagePicker(true);
        }
        return;
      }
      // Passed twice: once to find the stream, once to be stored as the preference.
      choose(true, appLanguage, appLanguage);
      logToggle(true, wasOn, appLanguage);
    },

    commitLanguage(code) {
      if (!code) return;
      const { selectedLanguage, vocariEnabled: wasOn } = ui.getState();
      const isOn = code !== ORIGINAL;
      // Choosing `en` turns dubbing off. A language that is selected already isn't stored again.
      choose(isOn, code, code === selectedLanguage ? undefined : code);
      // Changing from one dubbed language to another is no toggle; the language event below is
      // sent either way.
      if (isOn && !wasOn) logToggle(true, false, code);
      void Analytics.logSetDubbedLanguageEvent(
        buildSetDubbedLanguagePayload({ base: describePlayer?.() ?? {}, dubbedLanguage: code }),
      );
    },
  };
}

/** Hands the session what the loaded talk is offered in, and what the user wants to hear. */
export function useDubbedAudioSwitch(session: VideoSession): void {
  const videoId = useStore(session.ui, ({ videoData }) => videoData?.videoId);
  const { data, error } = useVideoVocariData(videoId);
  const preference = useVocariLanguagePreference(NO_LANGUAGES);
  const { preferredLanguage, vocariEnabled, isFirstTime, isHydrated } = preference;

  // biome-ignore lint/correctness/useExhaustiveDependencies: the hook makes a new record with each drawing
  useLayoutEffect(() => {
    // Assigning to the record notifies nobody, hence the sync by hand. As a layout effect it runs
    // before the screen is painted.
    session.dubbing = { videoId, data, preference };
    syncDubbedAudio(session);
  }, [session, videoId, data, preferredLanguage, vocariEnabled, isFirstTime, isHydrated]);

  useEffect(() => {
    if (error) ErrorTracker.logError('useDubbedAudioSwitch', error, { videoId });
  }, [error, videoId]);

  // When the component goes, the cover is lifted and its timer stopped, as the session lives on
  // without it.
  useEffect(() => () => session.ui.getState().setIsSwitchingLanguage(false), [session]);
}
