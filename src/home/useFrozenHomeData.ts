/*
 * Joins the shared state of home's preparation with the user, the app's language and a timer into
 * one record for the page to draw. The store is read through `getShownState`, which holds back
 * changes that the page has no use for. Its content counts only while identity and language are
 * those of the present reader; otherwise an empty home takes its place. `arrangeHome` then divides
 * the content into spotlight and ribbons, and `useGraceOver` has a say in how long an empty page
 * passes for loading.
 */
import { useEffect, useState, useSyncExternalStore } from 'react';
import { useUserStore } from '@/account/stores/user';
import { useRuntimeStore } from '@/core/stores/runtimeStore';
import type { RibbonRecord } from '@/data/queries/ribbons';
import type { VideoRecord } from '@/data/queries/videos';
import { getHomePreparationState, refreshHome, subscribeHomePreparation } from '@/homeContent/homePreparation';
import { getHomeIdentity } from '@/homeContent/identity';
import type { HomeRefreshResult } from '@/homeContent/resolve';
import { type HomeData, normalizeHomeLocale } from '@/homeContent/snapshot';
import type { HomePreparationState } from '@/homeContent/state';
import { arrangeHome } from '@/homeContent/visibleHome';
import { useAppLocale, useTranslate } from '@/i18n/LocaleProvider';

/** How long the loader stands in for talks that don't come. */
const GRACE_MS = 5_000;

/**
 * One constant object, so its lists keep their identity from render to render and effects that
 * depend on them don't run again.
 */
const EMPTY_HOME: HomeData = { ribbons: [], ribbonContents: {}, videosFromNewest: [], userRecommendedVideos: [] };

export interface FrozenHomeData extends HomeData {
  readonly identity: string | null;
  readonly locale: string;
  readonly generation: number;
  readonly newestRibbon: RibbonRecord | undefined;
  readonly otherRibbons: readonly RibbonRecord[];
  readonly spotlightContent: {
    readonly video: VideoRecord | undefined;
    readonly label: string;
    readonly recommendationToken: string | undefined;
  };
  readonly newestRibbonLabel: string;
  readonly newestRibbonSkip: 0 | 1;
  readonly isAuthenticated: boolean;
  readonly isHomeLoading: boolean;
  readonly isFrozen: boolean;
  readonly newContentAvailable: boolean;
  readonly promptReady: boolean;
  readonly updateId: number | null;
  readonly refreshHome: () => Promise<HomeRefreshResult>;
}

/**
 * Home's page as it stands for this reader in this language. It changes when new content has been accepted, never because
 * some has been prepared.
 */
export function useFrozenHomeData(): FrozenHomeData {
  // React compares these results by identity, so `getShownState` must return the same object while
  // nothing has changed; a fresh one for each call would render without end.
  const state = useSyncExternalStore(subscribeHomePreparation, getShownState, getShownState);
  const isAuthenticated = useUserStore((user) => Boolean(user.isAuthenticated));
  const profile = useUserStore((user) => user.profile);
  const locale = normalizeHomeLocale(useAppLocale());
  const t = useTranslate();
  const identity = getHomeIdentity({ isAuthenticated, profile });

  // After a sign-in or a change of language the store can still hold the former reader's home.
  // Without this test their talks would stand on the page until the store catches up.
  const isMatch = state.identity === identity && state.locale === locale;
  const data = (isMatch && state.displayed) || EMPTY_HOME;
  const { spotlight, isSpotlightRecommended, newestRibbon, newestRibbonSkip, otherRibbons } = arrangeHome(data);
  // Identity and language make one key, so `412 en` and `412 pt-br` each have a wait of their own.
  const isGraceOver = useGraceOver(`${identity} ${locale}`);
  // While a refresh runs, or the state belongs to another reader, no new content is offered.
  const isOfferOpen = isMatch && !state.refreshing;
  return {
    ...data,
    identity,
    locale: state.locale,
    generation: state.generation,
    newestRibbon,
    otherRibbons,
    spotlightContent: {
      video: spotlight,
      label: t(isSpotlightRecommended ? 'home.yourlatestRecommendation' : 'home.newOnVYK'),
      recommendationToken: spotlight && isSpotlightRecommended ? data.recommendationTokens?.[spotlight.id] : undefined,
    },
    newestRibbonLabel: t(locale === 'en' && !isAuthenticated ? 'home.moreNewest' : 'home.newest'),
    newestRibbonSkip,
    isAuthenticated,
    // The renewal of an old home ends by itself, at about the same moment as the grace.
    isHomeLoading: data.videosFromNewest.length === 0 && (!isGraceOver || (isMatch && isRenewedFirst(state))),
    isFrozen: state.snapshot !== null,
    newContentAvailable: isOfferOpen && state.newContentAvailable,
    promptReady: isOfferOpen && state.promptReady,
    updateId: isMatch ? state.updateId : null,
    refreshHome: refreshUnlessOffline,
  };
}

/**
 * The return type of `getShownState` is picked from this list, so a field that the page begins to
 * read has to be added here, and its changes are then noticed too.
 */
const SHOWN_FIELDS = [
  'identity',
  'locale',
  'generation',
  'snapshot',
  'displayed',
  'newContentAvailable',
  'promptReady',
  'updateId',
  'refreshing',
] as const satisfies readonly (keyof HomePreparationState)[];
let shownState = getHomePreparationState();

const isRenewedFirst = ({ homeLoaderVisibility }: Pick<HomePreparationState, 'homeLoaderVisibility'>) =>
  homeLoaderVisibility.dueLoader;

/** The same record until something changes that the page shows: most preparation goes on out of its sight. */
function getShownState(): Pick<HomePreparationState, (typeof SHOWN_FIELDS)[number] | 'homeLoaderVisibility'> {
  const state = getHomePreparationState();
  const hasChanged = SHOWN_FIELDS.some((field) => state[field] !== shownState[field]);
  // Of `homeLoaderVisibility` only `dueLoader` is compared, so its other parts can be out of date
  // in the record that is returned.
  if (hasChanged || isRenewedFirst(state) !== isRenewedFirst(shownState)) shownState = state;
  return shownState;
}

function refreshUnlessOffline(): Promise<HomeRefreshResult> {
  // Only an explicit false counts as offline; with any other value the refresh is tried. Offline
  // the promise resolves with a failure and doesn't reject.
  const isOffline = useRuntimeStore.getState().isConnected === false;
  return isOffline ? Promise.resolve({ success: false, contentUpdated: false }) : refreshHome();
}

/** False for the first seconds after each change of `reader`. */
function useGraceOver(reader: string): boolean {
  // Holds the reader who waited and not a flag: when the reader changes, the comparison below
  // turns false in that same render, with nothing to reset.
  const [readerWhoWaited, setReaderWhoWaited] = useState<string>();
  useEffect(() => {
    const timer = setTimeout(() => setReaderWhoWaited(reader), GRACE_MS);
    // Without this the former reader's timer would still go off and store a key that is no longer
    // the present one.
    return () => clearTimeout(timer);
  }, [reader]);
  return readerWhoWaited === reader;
}
