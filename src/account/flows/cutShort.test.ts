import { afterEach, expect, it, vi } from 'vitest';
import { createTestDevice, settle } from '@/account/stores/testDevice';

vi.mock('@/core/errorTracker/ErrorTracker', () => ({
  ErrorTracker: {
    logError: vi.fn(),
    leaveBreadcrumb: vi.fn(),
    signOut: vi.fn(),
    setUserInfo: vi.fn(),
    startMoment: vi.fn(),
    endMoment: vi.fn(),
  },
}));
vi.mock('@/data/database/front', () => ({ getLiveStoreDatabase: async () => null }));
afterEach(() => void vi.useRealTimers());

const talks = (...ids: readonly number[]) => ids.map((id) => ({ id, type: 't' }));
const ANSWER = { id: 7, token: 't-7', cookie: 'c', favorites: talks(1), queue: talks(5), watched: talks(3) };

/** An app whose every request hangs, or fails for want of a network. */
async function start(device: ReturnType<typeof createTestDevice>, line: 'slow' | 'gone') {
  const app = await device.start();
  const [
    { http },
    { marketing },
    { useRuntimeStore },
    { setPlayers },
    { signInWithCredentials },
    { fetchDataAuthenticated },
  ] = await Promise.all([
    import('@/platform/http'),
    import('@/platform/marketing'),
    import('@/core/stores/runtimeStore'),
    import('@/account/stores/userFlows'),
    import('./startSession'),
    import('./fetchData'),
    import('@/account/actions'),
  ]);
  const never = new Promise<never>(() => {});
  vi.spyOn(marketing, 'logRegistrationEvent').mockReturnValue(never);
  vi.spyOn(http, 'request').mockImplementation(() =>
    line === 'slow' ? never : Promise.resolve({ ok: false, reason: 'noNetwork', message: '' }),
  );
  useRuntimeStore.setState({ isConnected: line === 'slow' });
  setPlayers({ closePlayers: () => {}, clearMediaPlayerAfterDelay: async () => {} });
  await settle();
  return { ...app, signInWithCredentials, fetchDataAuthenticated };
}

it('a guest who closes the app while it signs in is signed in at the next start, without a network, and has lost nothing', async () => {
  const device = createTestDevice();
  const app = await start(device, 'slow');
  void app.useUserStore.getState().handleEngagement('2', 'watch');
  app.useVideosProgressStore.getState().videoProgressSet(2, 0.4);
  void app.signInWithCredentials({ response: ANSWER, signInSource: 'email_sign_in', socialNetwork: '' });
  await settle();

  const next = await start(device, 'gone');
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  void next.fetchDataAuthenticated({ isAppLoading: true });
  await settle();
  await vi.advanceTimersByTimeAsync(10_000);
  await settle();
  expect(next.useVideosProgressStore.getState().progress).toEqual({ 2: 0.4 });
  expect(next.useUserStore.getState()).toMatchObject({
    isAuthenticated: true,
    profile: { id: 7 },
    likedList: ['1'],
    savedList: ['5'],
    historyList: ['2', '3'],
  });
});
