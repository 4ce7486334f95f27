/** What a sign-in found on this phone, until the account is complete: whoever turns back before that goes on as they were. */
import { usePodcastInfoStore, useVideosProgressStore } from '@/account/stores/progress';
import { isUserHidden, useUserStore } from '@/account/stores/user';

let restore: (() => void) | undefined;

/** To be called before anything of the account arrives. */
export function rememberBeforeSignIn(): void {
  const user = useUserStore.getState();
  const talks = useVideosProgressStore.getState();
  const podcasts = usePodcastInfoStore.getState();
  const putBack = () => {
    // The places first: they are the guest's by then, and needn't be taken from the account.
    useVideosProgressStore.setState(talks);
    usePodcastInfoStore.setState(podcasts);
    useUserStore.setState({ ...user, clearUserDataEpoch: useUserStore.getState().clearUserDataEpoch });
  };
  // Somebody who can't be shown yet comes out of hiding with the account, and would be lost.
  restore = isUserHidden() ? undefined : putBack;
}

export const isSignInReversible = (): boolean => restore !== undefined;

export function restoreBeforeSignIn(): void {
  restore?.();
  restore = undefined;
}

/** The account is complete. */
export function forgetBeforeSignIn(): void {
  restore = undefined;
}
