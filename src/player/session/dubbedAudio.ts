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
import { setter } from './storeFields';
import type { DubbedAudio, DubbingInputs, VideoPlayerUI, VideoSession } from './types';

const ORIGINAL = 'en';
const SWITCH_MS = 4_000; // a stream that never comes must not leave the picture covered
const NO_LANGUAGES: readonly string[] = [];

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

/** A file on the device, or the playlist that the device's own server hands out. */
export const isLocalSource = (source: string | undefined): source is string =>
  source !== undefined && (!source.startsWith('http') || source.includes('127.0.0.1'));

/** The stream for a choice. The loaded address may itself be a dubbed one. */
export function resolveDubbedSource(
  source: string | undefined,
  streams: DubbedStreams | undefined,
  isEnabled: boolean,
  language: string | null | undefined,
): string | undefined {
  if (!source || !streams) return source;
  const isDubbed = Object.entries(streams).some(([code, address]) => code !== ORIGINAL && address === source);
  const base = (isDubbed && streams[ORIGINAL]) || source;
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

function derive(state: VideoPlayerUI, { videoId, data, preference }: DubbingInputs): Derived {
  const { source, videoData } = state;
  const { isHydrated, vocariEnabled, preferredLanguage } = preference;
  const isAboutThis = videoData?.videoId !== undefined && videoId === videoData.videoId && !isLocalSource(source);
  const known = isAboutThis ? data : undefined;
  const dubbedStreams = (known?.hasDubbedStreams && known.dubbedStreams) || undefined;
  const isSame = dubbedStreams === state.dubbedStreams;
  const availableLanguages = isSame
    ? state.availableLanguages
    : dubbedStreams
      ? Object.keys(dubbedStreams).sort()
      : NO_LANGUAGES;
  const selectedLanguage =
    (isHydrated && resolveStoredLanguage(preferredLanguage, availableLanguages, getCurrentLocale())) || undefined;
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
        : resolveDubbedSource(source, isHydrated ? dubbedStreams : undefined, vocariEnabled, selectedLanguage),
  };
}

/**
 * The address follows the talk in the same update. If it lagged, the former talk's French stream would play under the
 * new talk's name.
 */
export function keepDubbedAudioInStep(session: VideoSession): void {
  const { ui } = session;
  const set = ui.setState;
  ui.setState = ((next: Partial<VideoPlayerUI> | ((state: VideoPlayerUI) => Partial<VideoPlayerUI>)) =>
    set((before) => {
      const changed = typeof next === 'function' ? next(before) : next;
      const derived = derive({ ...before, ...changed }, session.dubbing);
      const isOtherStream = derived.sourceUrl !== before.sourceUrl;
      return { ...changed, ...derived, ...(isOtherStream && { vocariPillFrame: undefined }) };
    })) as typeof ui.setState;
}

export function createDubbedAudio(session: VideoSession): DubbedAudio {
  const { ui } = session;
  let switching: ReturnType<typeof setTimeout> | undefined;
  let describePlayer: (() => PlayerProperties) | undefined;

  const setIsSwitchingLanguage = (isSwitching: boolean) => {
    clearTimeout(switching);
    setter(ui, 'isSwitchingLanguage')(isSwitching);
    if (isSwitching) switching = setTimeout(() => setIsSwitchingLanguage(false), SWITCH_MS);
  };
  /** Covers the picture, unless the choice leads to the stream that plays. */
  const markSwitch = (isEnabled: boolean, language: string | undefined) => {
    const { source, dubbedStreams, sourceUrl } = ui.getState();
    if (resolveDubbedSource(source, dubbedStreams, isEnabled, language) !== sourceUrl) setIsSwitchingLanguage(true);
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
      if (code === ui.getState().selectedLanguage) return;
      setIsSwitchingLanguage(true);
      session.dubbing.preference.switchLanguage(code);
    },

    toggleVocari(isOn) {
      const { selectedLanguage, availableLanguages, vocariEnabled: wasOn, ...state } = ui.getState();
      const { switchLanguage, setVocariEnabled, isFirstTime } = session.dubbing.preference;
      if (!isOn) {
        markSwitch(false, selectedLanguage);
        setVocariEnabled(false);
        logToggle(false, wasOn);
        return;
      }
      if (!isFirstTime && selectedLanguage && selectedLanguage !== ORIGINAL) {
        markSwitch(true, selectedLanguage);
        setVocariEnabled(true);
        logToggle(true, wasOn, selectedLanguage);
        return;
      }
      const appLanguage = normalizeDubbedLanguageCode(getCurrentLocale());
      if (!appLanguage || appLanguage === ORIGINAL || !availableLanguages.includes(appLanguage)) {
        if (!state.isVocariFeatureTooltipCardVisible) {
          useVideoPickerStore.getState().setShowVocariLanguagePicker(true);
        }
        return;
      }
      markSwitch(true, appLanguage);
      switchLanguage(appLanguage);
      setVocariEnabled(true);
      logToggle(true, wasOn, appLanguage);
    },

    commitLanguage(code) {
      if (!code) return;
      const { selectedLanguage, vocariEnabled: wasOn } = ui.getState();
      const { switchLanguage, setVocariEnabled } = session.dubbing.preference;
      const isOn = code !== ORIGINAL;
      markSwitch(isOn, code);
      if (code !== selectedLanguage) switchLanguage(code);
      setVocariEnabled(isOn);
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
    session.dubbing = { videoId, data, preference };
    session.ui.setState({});
  }, [session, videoId, data, preferredLanguage, vocariEnabled, isFirstTime, isHydrated]);

  useEffect(() => {
    if (error) ErrorTracker.logError('useDubbedAudioSwitch', error, { videoId });
  }, [error, videoId]);

  useEffect(() => () => session.ui.getState().setIsSwitchingLanguage(false), [session]);
}
