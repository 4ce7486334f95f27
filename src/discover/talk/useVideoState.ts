import { useUserSettingsStore } from '@/account/stores/settings';
import { useUserStore } from '@/account/stores/user';
import type { RecommendedTalk } from '@/core/userTypes';
import { useRouteOrNull } from '@/ui/theme';

/** How the user came to the talk of the current screen, for reports about it. */
export interface VideoState {
  readonly isRecommended: boolean;
  readonly recommendationToken: string;
  /** A language code, or "off". */
  readonly preferredSubtitleLanguage: string;
  /** Where in the app the talk was found. */
  readonly sourceContext: string;
  readonly searchKeywords: string;
}

export function useVideoState(): VideoState {
  const { id, sourceContext, searchKeywords } = useRouteOrNull()?.params ?? {};
  const recommendation = useUserStore(({ isAuthenticated, recommendedList }) =>
    isAuthenticated ? findRecommendation(recommendedList, id) : undefined,
  );
  return {
    isRecommended: recommendation !== undefined,
    recommendationToken: recommendation?.recommendationToken ?? '',
    preferredSubtitleLanguage: useUserSettingsStore((settings) => settings.preferredSubtitleLanguage),
    sourceContext: String(sourceContext ?? ''),
    searchKeywords: String(searchKeywords ?? ''),
  };
}

/** The service names talks by number, routes by text. */
export function findRecommendation(talks: readonly RecommendedTalk[], id: unknown): RecommendedTalk | undefined {
  return talks.find((talk) => String(talk.id) === String(id ?? ''));
}
