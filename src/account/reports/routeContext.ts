import { getHomepageImpression, getPlayerInformation, type PlayerInformation } from '@/analytics/playerInformation';
import type { AnyRoute } from '@/core/navigation/NavigationService';
import type { RouteParams } from '@/core/navigation/routes';

const TRANSLATION_TOGGLE = 'Home: [homepage-translation-toggle]';

/** A parameter that is a text with something in it. */
export function textParam(params: RouteParams | undefined, name: string): string | undefined {
  const value = params?.[name];
  return typeof value === 'string' && value ? value : undefined;
}

/** The campaign whose link led here. */
export function processCTAImpressionContent(params: RouteParams | undefined): string | undefined {
  const [campaign, medium, source] = ['utm_campaign', 'utm_medium', 'utm_source'].map((name) =>
    textParam(params, name),
  );
  return campaign && medium && source
    ? `utm_campaign=${campaign}&utm_medium=${medium}&utm_source=${source}`
    : undefined;
}

/** Whether home showed only talks with subtitles when the user left it for this place. */
export function getToggleState(sourceContext: unknown, route: AnyRoute): string | undefined {
  if (typeof sourceContext !== 'string' || !sourceContext.startsWith('Home:')) return undefined;
  const own = route.name === 'SurpriseMeScreen' ? textParam(route.params, 'toggleState') : undefined;
  return own ?? (sourceContext === TRANSLATION_TOGGLE ? 'on' : 'off');
}

export const showsTalk = ({ name }: AnyRoute): boolean => name === 'VideoScreen' || name === 'SurpriseMeScreen';

/** Absent when the route doesn't say whether the talk starts by itself. */
export const talkStartPlaying = ({ name, params }: AnyRoute): unknown =>
  name === 'VideoScreen' || name === 'PodcastDetailsScreen' ? params?.startPlaying : undefined;

export async function homepageImpressionOn({ name }: AnyRoute): Promise<string | undefined> {
  return name === 'HomeScreen' ? getHomepageImpression().catch(() => undefined) : undefined;
}

/** The talk's fields of an event, with the slug under both of its names. */
export async function talkProperties(
  id: unknown,
  withActionTime = false,
): Promise<PlayerInformation & { readonly talk_page_view_context?: 'talk'; readonly video_slug?: string }> {
  const information = await getPlayerInformation(String(id ?? ''), withActionTime);
  return { ...information, talk_page_view_context: 'talk', video_slug: information.talk_slug };
}
