/*
 * Runs engage() against the real stores for toasts and pending actions, while the account's and
 * downloads' operations, the share sheet and the navigation are replaced by mocks. The tests set a
 * state, press a button by calling engage(), and then read the toasts, the pending action and the
 * mocks' calls. All of these are shared by the whole module, so each test relies on the reset in
 * beforeEach.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { useDownloadStore } from '@/account/stores/downloads';
import { useUserStore } from '@/account/stores/user';
import { NavigationService } from '@/core/navigation/NavigationService';
import { share } from '@/platform/share';
import type { ShareOutcome } from '@/platform/share/types';
import { useToastStore } from '@/ui/toast/useToastStore';
import { type EngagementControl, engage } from './engage';
import { usePendingEngagementStore } from './pendingEngagement';

/**
 * The title holds an HTML entity to show that shared text is decoded; the empty speaker name is
 * why that text starts with a colon.
 */
const TALK = { id: '7', title: 'Salt &amp; light', slug: 'salt_and_light', speakerName: '' };
const handleEngagement = vi.fn(() => Promise.resolve());
const addToQueue = vi.fn();
const cancelDownload = vi.fn(() => Promise.resolve());
const openSheet = vi.spyOn(share, 'share');
const goToSignIn = vi.spyOn(NavigationService, 'navigateBackAfterSignIn').mockReturnValue();
const currentRoute = vi.spyOn(NavigationService, 'getCurrentRoute');

/**
 * Each call makes a new count of open sheets, so a test about an open sheet has to keep using one
 * control.
 */
const buttons = (isAuthenticated = true): EngagementControl => ({ talk: TALK, isAuthenticated, shares: { open: 0 } });
const toasts = () => Object.values(useToastStore.getState().details);
/**
 * Without a number the talk has no download entry, which engage() reads as progress 0.
 */
const setProgress = (downloadProgress?: number) =>
  useDownloadStore.setState({ downloads: downloadProgress === undefined ? {} : { 7: { id: '7', downloadProgress } } });

// clearAllMocks() forgets calls but keeps return values, so the route that one test changes must
// be set back here.
beforeEach(() => {
  vi.clearAllMocks();
  useToastStore.getState().clear();
  usePendingEngagementStore.getState().clearPending();
  useUserStore.setState({ handleEngagement });
  useDownloadStore.setState({ addToQueue, cancelDownload });
  setProgress();
  currentRoute.mockReturnValue({ key: 'a', name: 'VideoScreen' } as never);
});

describe('without an account', () => {
  it.each([
    ['like', true],
    ['save', true],
    ['downloadAdd', true],
    ['downloadRemove', false],
  ])('%s asks to sign in; whether it waits for that: %s', async (action, isKept) => {
    await engage(buttons(false), action, { sourceContext: 'Discover' });
    const [question, ...others] = toasts();
    expect(others).toEqual([]);
    expect(handleEngagement).not.toHaveBeenCalled();
    expect(usePendingEngagementStore.getState().pending).toBeNull();
    // The second button of the toast leads to the sign-in. Only pressing it stores the action,
    // which is why `pending` was still null above.
    question?.actions?.[1]?.callback();
    expect(goToSignIn).toHaveBeenCalledOnce();
    const kept = { videoId: '7', action, origin: 'talkScreen', extras: { sourceContext: 'Discover' } };
    expect(usePendingEngagementStore.getState().pending).toEqual(isKept ? kept : null);
  });

  it('from a list, the user comes back to that list', async () => {
    // Set before engage(), which reads the route when it asks and not when the toast's button is
    // pressed.
    currentRoute.mockReturnValue({ key: 'a', name: 'HomeScreen' } as never);
    await engage(buttons(false), 'like');
    toasts()[0]?.actions?.[1]?.callback();
    expect(usePendingEngagementStore.getState().pending?.origin).toBe('other');
  });
});

describe('a share', () => {
  it('needs no account; while its sheet is open, its buttons rest', async () => {
    // Lets the test decide when the sheet closes. The promise's executor runs at once, so `close`
    // is already the real resolver when the share begins.
    let close: (outcome: ShareOutcome) => void = () => {};
    openSheet.mockReturnValue(
      new Promise((resolve) => {
        close = resolve;
      }),
    );
    const control = buttons(false);
    // Not awaited, as it can't end before close(). engage() runs without a pause up to the opening
    // of the sheet, so the count is already 1 on the next line.
    const sharing = engage(control, 'share', { sourceContext: 'Discover' });
    expect(openSheet.mock.calls[0]?.[0]).toMatch(/^: Salt & light\nhttps:.*\/talks\/salt_and_light\?utm_source=/);
    // Signed out, a like would normally bring up a toast; none appears because the test for an
    // open sheet comes before the one for an account.
    for (const action of ['like', 'save', 'share']) await engage(control, action);
    expect(toasts()).toEqual([]);
    expect(openSheet).toHaveBeenCalledOnce();

    close({ outcome: 'shared', message: 'mail' });
    await sharing;
    const shareResult = { success: true, message: 'mail' };
    expect(handleEngagement).toHaveBeenCalledExactlyOnceWith('7', 'share', { sourceContext: 'Discover', shareResult });
    // The count is back at 0, so the same control asks to sign in again.
    await engage(control, 'like');
    expect(toasts()).toHaveLength(1);
  });

  it.each<ShareOutcome>([
    { outcome: 'notShared' },
    { outcome: 'dismissed' },
    { outcome: 'failed', message: 'no sheet' },
  ])('that ends with $outcome was none', async (outcome) => {
    // Keeps the log quiet: the outcomes 'dismissed' and 'failed' are written to console.info,
    // 'notShared' is not.
    vi.spyOn(console, 'info').mockReturnValueOnce();
    openSheet.mockResolvedValue(outcome);
    await engage(buttons(), 'share');
    expect(handleEngagement).toHaveBeenCalledWith('7', 'share', { shareResult: { success: false } });
  });
});

describe('a download', () => {
  it('is queued once, with leave for cellular data as given', async () => {
    await engage(buttons(), 'downloadAdd', { expensive: true, sourceContext: 'Home' });
    // Any progress above 0 counts as already engaged, so neither a download barely begun nor a
    // finished one is queued again.
    setProgress(0.001);
    await engage(buttons(), 'downloadAdd', { expensive: true });
    setProgress(1);
    await engage(buttons(), 'downloadAdd', { expensive: true });
    expect(addToQueue).toHaveBeenCalledExactlyOnceWith('7', true, 'Home');
  });

  it.each([
    [0.4, 'Download canceled'],
    [1, 'Download removed'],
  ])('at %d is taken back with the words "%s"', async (progress, message) => {
    // 0.4 lies strictly between 0 and 1 and is therefore a cancellation; 1 is a finished download,
    // which is removed. Both take the same path afterwards.
    setProgress(progress);
    await engage(buttons(), 'downloadRemove');
    expect(toasts()).toMatchObject([{ id: 'download_behavior_7', message }]);
    expect(cancelDownload).toHaveBeenCalledWith('7');
    expect(handleEngagement).toHaveBeenCalledWith('7', 'downloadRemove', {});
  });
});
