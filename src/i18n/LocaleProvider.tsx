import { createContext, type ReactNode, useContext, useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { useAppAvailabilityStore } from '@/core/stores/appAvailabilityStore';
import { connectivity } from '@/platform/connectivity';
import { hostingPage } from '@/platform/hostingPage';
import { isAppLocale } from './appLocales';
import { languages } from './catalogues';
import { syncLayoutDirection } from './layoutDirection';
import { getCurrentLocale, getSystemLocale, setAppLocale } from './locale';
import { localeNeighbours } from './neighbours';
import { DEFAULT_LOCALE } from './runtime';
import { t } from './t';

const LocaleVersion = createContext(0);
const next = (version: number) => version + 1;

/** Brings the user's choice of language to everything below it. */
export function LocaleProvider({ children }: { readonly children?: ReactNode }) {
  const setting = useLocaleSetting() || 'off';
  const isRehydrated = useAppAvailabilityStore((state) => Boolean(state.hasRehydrated));
  const isSettingsHydrated = useSettingsHydrated();
  const [version, setVersion] = useState(0);

  // Within the drawing, so that what is drawn next already reads its texts in the new language.
  const lastApplied = useRef('');
  if (lastApplied.current !== setting) {
    lastApplied.current = setting;
    setAppLocale(setting);
  }

  useEffect(() => {
    if (isRehydrated && isSettingsHydrated) syncLayoutDirection(setting);
  }, [isRehydrated, isSettingsHydrated, setting]);

  const locale = getCurrentLocale();
  // Start-up and the page of languages load one before it is chosen; else English shows until it is there.
  const isLoaded = languages.find(locale) !== undefined;

  // React mounts twice while developing; a setting still counts once.
  const lastCounted = useRef('');
  useEffect(() => {
    if (lastCounted.current === setting) return;
    lastCounted.current = setting;
    void registerLanguage();
    if (isLoaded) setVersion(next);
  }, [setting, isLoaded]);

  useEffect(() => {
    if (isLoaded) return;
    const load = () => void languages.load(locale).then(() => setVersion(next));
    load();
    // A browser without a network gets the language once there is one.
    return connectivity.subscribe(() => connectivity.current().isConnected && load());
  }, [isLoaded, locale]);

  // The page names the language of what is drawn, not of what is to come.
  useEffect(() => {
    if (version > 0) hostingPage.setLanguage(isLoaded ? locale : DEFAULT_LOCALE);
  }, [version, isLoaded, locale]);

  return <LocaleVersion.Provider value={version}>{children}</LocaleVersion.Provider>;
}

async function registerLanguage(): Promise<void> {
  try {
    await localeNeighbours().registerSuperProperties({ system_language: getCurrentLocale() });
  } catch (failure) {
    ErrorTracker.logError('LocaleProvider.system_language', failure);
  }
}

function useLocaleSetting(): string | null | undefined {
  const { settings } = localeNeighbours();
  const read = () => settings.getState().appLocale;
  return useSyncExternalStore(settings.subscribe, read, read);
}

function useSettingsHydrated(): boolean {
  const { persist } = localeNeighbours().settings;
  const [isHydrated, setHydrated] = useState(() => persist?.hasHydrated() ?? true);
  useEffect(() => {
    if (isHydrated || !persist) return;
    // It may have finished between the first drawing and this subscription.
    if (persist.hasHydrated()) setHydrated(true);
    else return persist.onFinishHydration(() => setHydrated(true));
  }, [isHydrated, persist]);
  return isHydrated;
}

/** Changes with the language; whoever reads it is drawn anew then. */
export function useLocaleVersion(): number {
  return useContext(LocaleVersion);
}

/** `t` for a component that shall follow a change of language. A memoised row needs it, or it keeps the old texts. */
export function useTranslate(): typeof t {
  useLocaleVersion();
  return t;
}

/** The locale that a setting stands for. */
export function resolveAppLocale(setting: string | null | undefined): string {
  if (setting === 'system') return getSystemLocale();
  if (setting === 'off') return getCurrentLocale();
  return isAppLocale(setting) ? setting : 'en';
}

/** The locale in which the app shows its texts, as the user's setting has it. */
export function useAppLocale(): string {
  return resolveAppLocale(useLocaleSetting());
}
