/*
 * Checks two pure routing rules by tables of cases: whether a move between route paths gives up a
 * sign-in, and whether the player shrinks under a route. Neither needs a store or a rendered
 * screen.
 */
import { expect, it } from 'vitest';
import { hasAbandonedAuthFlow } from './authFlowExit';
import { shouldCollapseToMini } from './playersOnRouteChange';

const HOME = 'OnBoardedNav/HomeStack/HomeScreen';

// An empty previous path counts as no move, so the first row is false. In the second, the path
// leaves SignInScreen for HOME while signed out, the one combination that gives true.
it.each([
  ['the first route of a start', '', HOME, false, false],
  ['back from signing in without an account', 'SignInScreen', HOME, false, true],
  ['after a sign-in', 'SignInScreen', HOME, true, false],
  ['within the app', HOME, 'OnBoardedNav/PodcastsStack/PodcastListScreen', false, false],
  ['from the app to signing in', HOME, 'SignInScreen', false, false],
])('a waiting like is dropped: %s', (_move, previousRoutePath, nextRoutePath, isAuthenticated, isDropped) => {
  expect(hasAbandonedAuthFlow({ previousRoutePath, nextRoutePath, isAuthenticated })).toBe(isDropped);
});

// Page ids are strings and loaded ids numbers, so '7' must match 7. The 'full' rows hold only
// while that string equals PLAYER_MODE.FULL.
it.each([
  ['another screen', { name: 'HomeScreen', params: undefined }, 'normal', 7, true],
  ['its own page', { name: 'VideoScreen', params: { id: '7' } }, 'normal', 7, false],
  ["another talk's page", { name: 'VideoScreen', params: { id: '8' } }, 'normal', 7, true],
  ['a talk page while nothing is loaded', { name: 'VideoScreen', params: { id: '8' } }, 'normal', undefined, false],
  ['signing in', { name: 'SignInScreen', params: undefined }, 'normal', 7, false],
  ['another screen, in full screen', { name: 'HomeScreen', params: undefined }, 'full', 7, true],
  ['signing in, in full screen', { name: 'SignInScreen', params: undefined }, 'full', 7, true],
  ['the page of the talk that follows in full screen', { name: 'VideoScreen', params: { id: '7' } }, 'full', 7, false],
])('the player shrinks under %s', (_screen, route, mode, loaded, shrinks) => {
  expect(shouldCollapseToMini(route, mode, loaded)).toBe(shrinks);
});
