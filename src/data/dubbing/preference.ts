/** Whether the user listens to dubbed audio, and in which language: kept over restarts, read once. */
import { useEffect, useMemo } from 'react';
import { create } from 'zustand';
import { getCurrentLocale } from '@/i18n/runtime';
import { keyValue } from '@/platform/keyValue';
import { normalizeDubbedLanguageCode } from './languages';

const ENABLED_KEY = '@vyk/vocari/enabled';
const LANGUAGE_KEY = '@vyk/vocari/audio_preference';

export interface VocariPreference {
  readonly enabled: boolean;
  /** As it was stored, which an earlier release may have spelled differently. */
  readonly language: string | null;
  /** Nobody has chosen yet. */
  readonly isFirstTime: boolean;
}

interface PreferenceState extends VocariPreference {
  readonly isLoaded: boolean;
  readonly generation: number;
}

const INITIAL = { enabled: false, language: null, isFirstTime: true, isLoaded: false };

const usePreferenceStore = create<PreferenceState>()(() => ({ ...INITIAL, generation: 0 }));

let loading: Promise<void> | undefined;
/** What was chosen while the stored choice was still being read: the newer choice stands. */
let chosenMeanwhile: Partial<VocariPreference> = {};

function loadVocariPreference(): Promise<void> {
  if (usePreferenceStore.getState().isLoaded) return Promise.resolve();
  loading ??= load();
  return loading;
}

async function load(): Promise<void> {
  const { generation } = usePreferenceStore.getState();
  chosenMeanwhile = {};
  const stored = await readStorage();
  if (generation !== usePreferenceStore.getState().generation) return;
  loading = undefined;
  usePreferenceStore.setState({ ...stored, ...chosenMeanwhile, isLoaded: true });
}

async function readStorage(): Promise<VocariPreference> {
  const read = (key: string) => keyValue.get(key).catch(() => null);
  const [choice, language] = await Promise.all([read(ENABLED_KEY), read(LANGUAGE_KEY)]);
  const stored = parse(choice);
  return { enabled: Boolean(stored?.isEnabled), isFirstTime: !stored, language };
}

function parse(text: string | null): { readonly isEnabled?: unknown } | null {
  try {
    const value: unknown = text ? JSON.parse(text) : null;
    return value === null ? null : Object(value);
  } catch {
    return null;
  }
}

function choose(choice: Partial<VocariPreference>): void {
  chosenMeanwhile = { ...chosenMeanwhile, ...choice };
  usePreferenceStore.setState(choice);
}

const describeChoice = (isEnabled: boolean) => JSON.stringify({ isEnabled, isFirstTime: false });
/** The choice stands for this run, also where it can't be kept. */
const keep = (key: string, value: string) => void keyValue.set(key, value).catch(() => {});

function switchLanguage(language: string): void {
  choose({ language });
  keep(LANGUAGE_KEY, language);
}

function setVocariEnabled(enabled: boolean): void {
  choose({ enabled, isFirstTime: false });
  keep(ENABLED_KEY, describeChoice(enabled));
}

export async function readStoredVocariPreference(): Promise<VocariPreference> {
  await loadVocariPreference();
  const { enabled, language, isFirstTime } = usePreferenceStore.getState();
  return { enabled, language, isFirstTime };
}

/** The next reader reads the stored choice again. */
export function invalidateVocariPreference(): void {
  loading = undefined;
  usePreferenceStore.setState(({ generation }) => ({ ...INITIAL, generation: generation + 1 }));
}

/** The language in which a talk is heard; the offered codes come normalised and sorted. */
export function resolveStoredLanguage(
  storedLanguage: string | null,
  offeredLanguages: readonly string[],
  appLanguage: string | null | undefined,
): string | null {
  const wanted = [storedLanguage, appLanguage, 'en'].map((code) => (code ? normalizeDubbedLanguageCode(code) : ''));
  return wanted.find((code) => offeredLanguages.includes(code)) ?? offeredLanguages[0] ?? null;
}

/**
 * Whoever opens a dubbed talk for the first time hears it in the language of the app. Null when nothing changes. In a
 * trial nothing is chosen yet.
 */
export async function adoptFirstOpenAppLanguage(
  appLanguage: string | null | undefined,
  offeredLanguages: readonly string[],
  isTrial = false,
): Promise<string | null> {
  const { isFirstTime } = await readStoredVocariPreference();
  const language = normalizeDubbedLanguageCode(appLanguage ?? '');
  if (!isFirstTime || !language || language === 'en') return null;
  if (!offeredLanguages.some((code) => normalizeDubbedLanguageCode(code) === language)) return null;
  if (isTrial) return language;
  try {
    await keyValue.set(LANGUAGE_KEY, language);
    await keyValue.set(ENABLED_KEY, describeChoice(true));
  } catch {
    return null;
  }
  choose({ language, enabled: true, isFirstTime: false });
  return language;
}

/** The preference, seen from a talk that is offered in these languages. */
export function useVocariLanguagePreference(offeredLanguages: readonly string[]) {
  const { enabled, language, isFirstTime, isLoaded, generation } = usePreferenceStore();
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new generation has to be loaded anew.
  useEffect(() => void loadVocariPreference(), [isLoaded, generation]);
  const selectedLanguage = useMemo(
    () => (isLoaded ? resolveStoredLanguage(language, offeredLanguages, getCurrentLocale()) : null),
    [isLoaded, language, offeredLanguages],
  );
  return {
    selectedLanguage,
    preferredLanguage: language,
    switchLanguage,
    vocariEnabled: enabled,
    isFirstTime,
    setVocariEnabled,
    isHydrated: isLoaded,
  };
}
