import { afterEach, beforeAll, expect, it, vi } from 'vitest';
import { createTestDevice, settle } from '@/account/stores/testDevice';
import type { HttpAnswer, HttpFailure } from '@/platform/http/types';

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

const talks = (...ids: readonly number[]) => ids.map((id) => ({ id, type: 't' }));
const ANSWER = { id: 7, token: 't-7', cookie: 'c', favorites: talks(1), queue: talks(5), watched: talks(3) };

const never = new Promise<never>(() => {});
const page = { ok: true, status: 404, headers: {}, setCookie: '', text: '<!doctype html>', url: '' } as const;

/** An app all of whose requests end in the same way. */
async function start(device: ReturnType<typeof createTestDevice>, answer: HttpAnswer | HttpFailure | Promise<never>) {
  const app = await device.start();
  const [{ http }, { marketing }, { useRuntimeStore }, { setPlayers }, { signInWithCredentials }, fetchData] =
    await Promise.all([
      import('@/platform/http'),
      import('@/platform/marketing'),
      import('@/core/stores/runtimeStore'),
      import('@/account/stores/userFlows'),
      import('./startSession'),
      import('./fetchData'),
      import('@/account/actions'),
    ]);
  vi.spyOn(marketing, 'logRegistrationEvent').mockReturnValue(never);
  vi.spyOn(http, 'request').mockImplementation(async () => answer);
  useRuntimeStore.setState({ isConnected: true });
  setPlayers({ closePlayers: () => {}, clearMediaPlayerAfterDelay: async () => {} });
  await settle();
  return { ...app, signInWithCredentials, ...fetchData };
}

const closed = createTestDevice();
beforeAll(async () => {
  const app = await start(closed, never);
  void app.useUserStore.getState().handleEngagement('2', 'watch');
  app.useVideosProgressStore.getState().videoProgressSet(2, 0.4);
  void app.signInWithCredentials({ response: ANSWER, signInSource: 'email_sign_in', socialNetwork: '' });
  await settle();
}, 60_000);
afterEach(() => void vi.useRealTimers());

it.each([
  ['without a network', { ok: false, reason: 'noNetwork', message: '' }],
  ['behind a gateway that finds nothing', page],
  ['to services that never answer', never],
] as const)(
  'a guest who closed the app while it signed in has lost nothing at the next start, %s',
  async (_case, answer) => {
    const device = createTestDevice(Object.fromEntries(closed.keyValue));
    for (const [key, secret] of closed.secrets) device.secrets.set(key, secret);
    const app = await start(device, answer);
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    void app.fetchDataAuthenticated({ isAppLoading: true });
    await settle();
    await vi.advanceTimersByTimeAsync(20_000);
    await settle();
    expect(app.useVideosProgressStore.getState().progress).toEqual({ 2: 0.4 });
    expect(app.useUserStore.getState()).toMatchObject({
      isAuthenticated: true,
      profile: { id: 7 },
      likedList: ['1'],
      savedList: ['5'],
      historyList: ['2', '3'],
    });
  },
);
