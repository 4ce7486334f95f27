/*
 * Keeps the user's place in the navigation in a small store and reports each new place as a screen
 * view. `setNavigation` splits the path into the store's fields first, then starts the analytics
 * without waiting for it. The event is built from the navigation state that was passed in, or from
 * the live navigation when there is none.
 */
import type { NavigationState } from '@react-navigation/native';
import { create } from 'zustand';
import { useUserStore } from '@/account/stores/user';
import { Analytics } from '@/analytics/Analytics';
import { guarded } from '@/analytics/guarded';
import { INSIDE_ROUTE, NavigationService } from '@/core/navigation/NavigationService';
import {
  getToggleState,
  homepageImpressionOn,
  processCTAImpressionContent,
  showsTalk,
  talkProperties,
  talkStartPlaying,
  textParam,
} from './routeContext';

interface FlagsState {
  readonly navIsInside: boolean;
  readonly navStack: string;
  readonly navScreen: string | undefined;
  /** Takes the place where the user is now and tells analytics; an empty path changes nothing. */
  setNavigation(routePath: string, state?: NavigationState): void;
}

/**
 * Route and path are both taken from the same source, so that they describe one screen even if the
 * user moves on during the waits below.
 */
async function fireScreenViewAnalytics(state: NavigationState | undefined): Promise<void> {
  const route = state ? NavigationService.getActiveRoute(state) : NavigationService.getCurrentRoute();
  if (!route) return;
  const { name, params } = route;
  const path = state ? NavigationService.getActiveRoutePath(state) : NavigationService.getCurrentRoutePath();
  // Cuts the query off: 'A/B/C?id=7' becomes 'A/B/C'. Without a question mark the index is -1 and
  // the path stays whole.
  const queryStart = path.indexOf('?');
  const appRoute = queryStart > 0 ? path.slice(0, queryStart) : path;

  // Elsewhere the context stays undefined even if the route has one, and `toggle_state` below then
  // is undefined too.
  const hasContext = showsTalk(route) || name === 'PodcastDetailsScreen' || appRoute.includes('LibraryStack');
  const context = hasContext ? params?.sourceContext : undefined;
  const [talk, ribbons] = await Promise.all([
    showsTalk(route) ? talkProperties(params?.id) : undefined,
    homepageImpressionOn(route),
  ]);

  await Analytics.logScreenViewEvent({
    app_internal_route: path,
    app_route: appRoute,
    content_discovery_context: context,
    content_discovery_page_type: textParam(params, 'contentDiscoveryPageType'),
    cta_impression_content: processCTAImpressionContent(params),
    homepage_ribbon_impression: ribbons,
    signed_in_state: name === 'HomeScreen' ? useUserStore.getState().isAuthenticated : undefined,
    media_type: talk?.media_type,
    talk_id: talk?.talk_id,
    talk_page_view_context: talk?.talk_page_view_context,
    talk_slug: talk?.talk_slug,
    talk_start_playing: talkStartPlaying(route),
    pellmark_context: talk?.pellmark_context,
    toggle_state: params ? getToggleState(context, route) : undefined,
    video_duration: talk?.video_duration,
    video_post_date: talk?.video_post_date,
    video_topics: talk?.video_topics,
    video_slug: talk?.video_slug,
    topic: textParam(params, 'topic'),
  });
}

export const useFlagsStore = create<FlagsState>((set) => ({
  navIsInside: false,
  navStack: '',
  navScreen: undefined,
  setNavigation(routePath, state) {
    if (!routePath) return;
    // 'A/B/C' gives root 'A', stack 'B' and screen 'C'. A lone 'A' gives an empty stack and no
    // screen; parts after the third are ignored.
    const [root, navStack = '', navScreen] = routePath.split('/');
    set({ navIsInside: root === INSIDE_ROUTE, navStack, navScreen });
    // Runs after `set`, and its promise is dropped on purpose: callers get the new place at once,
    // however long the talk's lookup takes.
    void guarded('useFlagsStore.setNavigation', () => fireScreenViewAnalytics(state));
  },
}));
