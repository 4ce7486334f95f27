import { beforeEach, expect, it, vi } from 'vitest';
import { useUserStore } from '@/account/stores/user';
import { devicesApi } from '@/data/services/devicesApi';
import { helpDeskClient } from '@/data/services/helpDesk';
import type { ApiResponse } from '@/data/services/http';
import { deleteMyAccount } from './deleteAccount';

const DONE = { ok: true, status: 200, data: { ticket: { id: 5 } } };
const REFUSED = { ok: false, status: 403 };
const createTicket = vi.spyOn(helpDeskClient, 'createAccountDeleteTicket');
const closeTicket = vi.spyOn(helpDeskClient, 'closeAccountDeleteTicket');
const deactivate = vi.spyOn(devicesApi, 'setDeletedUser');
vi.spyOn(devicesApi, 'deleteSailthruUser').mockResolvedValue(DONE);
const result = () => useUserStore.getState().deleteMyAccountResult;

beforeEach(() => {
  vi.clearAllMocks();
  createTicket.mockResolvedValue(DONE as never);
  closeTicket.mockResolvedValue(DONE as never);
  deactivate.mockResolvedValue(DONE);
  useUserStore.getState().clearUserData();
  useUserStore.getState().setProfile({ id: 412, email: 'ada@vyk.example' });
});

it('files one request, however often it is asked for, and takes its ticket back when refused', async () => {
  await Promise.all([deleteMyAccount(), deleteMyAccount()]);
  expect([createTicket.mock.calls.length, result()]).toEqual([1, 'SUCCESS']);
  deactivate.mockResolvedValue(REFUSED);
  await deleteMyAccount();
  expect([createTicket.mock.calls.length, result()]).toEqual([2, 'FAILED']);
  expect(closeTicket).toHaveBeenCalledExactlyOnceWith(5);
});

it('without a ticket number nothing is deleted; with an unknown outcome the ticket stays open', async () => {
  createTicket.mockResolvedValue({ ok: true, status: 200, data: '<html>' } as never);
  await deleteMyAccount();
  expect([deactivate.mock.calls.length, result()]).toEqual([0, 'FAILED']);
  createTicket.mockResolvedValue(DONE as never);
  deactivate.mockResolvedValue({ ok: false, problem: 'TIMEOUT_ERROR' });
  await deleteMyAccount();
  expect([closeTicket.mock.calls.length, result()]).toEqual([0, 'FAILED']);
});

it('tells the next person on the phone nothing, and lets them ask for themselves', async () => {
  let answer = (_: ApiResponse) => {};
  deactivate.mockReturnValueOnce(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  const first = deleteMyAccount();
  await vi.waitFor(() => expect(deactivate).toHaveBeenCalled());
  useUserStore.getState().clearUserData();
  useUserStore.getState().setProfile({ id: 77 });
  const second = deleteMyAccount();
  answer(REFUSED);
  await first;
  await second;
  expect([deactivate.mock.calls.map(([, id]) => id), result()]).toEqual([['412', '77'], 'SUCCESS']);
});
