import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { NavigationService, navigationRef } from './NavigationService';

const HOME = {
  index: 0,
  routes: [
    {
      name: 'OnBoardedNav',
      state: { index: 0, routes: [{ name: 'HomeStack', state: { index: 0, routes: [{ name: 'HomeScreen' }] } }] },
    },
  ],
};
const isReady = vi.spyOn(navigationRef, 'isReady');
const dispatch = vi.spyOn(navigationRef, 'dispatch').mockImplementation(() => {});
const resetRoot = vi.spyOn(navigationRef, 'resetRoot').mockImplementation(() => {});
const rootState = vi.spyOn(navigationRef, 'getRootState');
vi.spyOn(navigationRef, 'getCurrentRoute').mockReturnValue(undefined);
const logError = vi.spyOn(ErrorTracker, 'logError').mockImplementation(() => {});

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  isReady.mockReturnValue(true);
  rootState.mockReturnValue(undefined as never);
});
afterEach(() => void vi.useRealTimers());

it('keeps an action until there is a container, and gives up after half a minute', async () => {
  isReady.mockReturnValue(false);
  NavigationService.navigateToVideo('7');
  await vi.advanceTimersByTimeAsync(200);
  expect(dispatch).not.toHaveBeenCalled();
  isReady.mockReturnValue(true);
  await vi.advanceTimersByTimeAsync(10);
  expect(dispatch).toHaveBeenCalledTimes(1);

  isReady.mockReturnValue(false);
  NavigationService.navigateToHome();
  await vi.advanceTimersByTimeAsync(31_000);
  expect(logError).toHaveBeenCalledExactlyOnceWith('NavigationService::dispatch', expect.any(Error), {
    actionType: 'NAVIGATE',
    attempts: 3_000,
  });
});

it('of several resets in a row the last one counts; home is not left for home', async () => {
  NavigationService.reset('HomeScreen');
  NavigationService.reset('WelcomeScreen');
  await vi.advanceTimersByTimeAsync(100);
  expect(resetRoot).toHaveBeenCalledExactlyOnceWith({ index: 0, routes: [{ name: 'WelcomeScreen' }] });

  rootState.mockReturnValue(HOME as never);
  NavigationService.reset('HomeScreen');
  await vi.advanceTimersByTimeAsync(100);
  expect(resetRoot).toHaveBeenCalledTimes(1);

  NavigationService.reset('WelcomeScreen');
  NavigationService.resetToVideo('7');
  await vi.advanceTimersByTimeAsync(100);
  expect(resetRoot).toHaveBeenCalledTimes(2);
});

it.each([
  [{ id: '42' }, 'OnBoardedNav/VideoScreen?id=42'],
  [{ videoId: 42 }, 'OnBoardedNav/VideoScreen?id=42'],
  [undefined, 'OnBoardedNav/VideoScreen'],
])('names the talk in its path: %o', (params, path) => {
  const state = {
    index: 0,
    routes: [{ name: 'OnBoardedNav', state: { index: 0, routes: [{ name: 'VideoScreen', params }] } }],
  };
  expect(NavigationService.getActiveRoutePath(state)).toBe(path);
});
