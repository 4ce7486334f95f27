/*
 * A refused session is driven from end to end: the mocked transport answers 401, a profile request
 * brings that to the watcher, and the toast store shows what the user would see.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { useUserStore } from '@/account/stores/user';
import { TOAST_STATUS } from '@/core/enums';
import { devicesApi } from '@/data/services/devicesApi';
import { http } from '@/platform/http';
import { useToastStore } from '@/ui/toast/useToastStore';
import { watchSession } from './sessionEnd';

afterEach(() => void vi.useRealTimers());

it('tells of an ended session once a start, and covers the tabs only for some seconds', async () => {
  vi.useFakeTimers();
  const refused = { ok: true, status: 401, headers: {}, setCookie: '', text: '{}', url: '' } as const;
  vi.spyOn(http, 'request').mockResolvedValue(refused);
  const notices = () => Object.values(useToastStore.getState().details).map(({ status }) => status);
  // The watcher passes over a refusal of any token but the stored one, so the requests below use
  // this one.
  useUserStore.getState().setTokens('token', 'cookie');
  const stop = watchSession();
  await devicesApi.getProfile('token');
  expect(notices()).toEqual([TOAST_STATUS.IN]);
  // By now the notice has timed out; the second 401 must not bring it back.
  await vi.advanceTimersByTimeAsync(15_000);
  await devicesApi.getProfile('token');
  expect(notices()).toEqual([TOAST_STATUS.OUT]);
  stop();
});
