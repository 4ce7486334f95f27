/** What a new user has to tell before home. */
import { useUserStore } from '@/account/stores/user';
import { NavigationService } from '@/core/navigation/NavigationService';
import { optionalLoginWork } from '../helpers';
import { hasSkippedTopics, markTopicsSkipped } from '../skippedTopics';
import { type Outcome, type Run, STOP, workingProfile } from './run';

const TOPICS = 'TopicsScreen';
const PAGES_OF_A_SIGN_IN: readonly unknown[] = [TOPICS, 'SignUpNameScreen'];

const trimmedText = (value: unknown): string => (typeof value === 'string' ? value.trim() : '');

/** Google and Apple may know no full name; the account needs one. */
export function divertToNames(run: Run): Outcome {
  const { socialNetwork, navigateBackAfterSignIn } = run.options;
  if (!run.isSigningIn || !socialNetwork) return;
  const profile = workingProfile(run);
  const firstName = trimmedText(profile.first_name || profile.firstName);
  const lastName = trimmedText(profile.last_name || profile.lastName);
  if (firstName && lastName) return;
  run.clock.paused('diverted_signup_name');
  const email = trimmedText(profile.email);
  NavigationService.navigateToSignUpName({ email, firstName, lastName, socialNetwork, navigateBackAfterSignIn });
  return STOP;
}

export async function rememberSkippedTopics(run: Run): Promise<Outcome> {
  if (!run.mayGoOn()) return STOP;
  const { identity, options } = run;
  if (identity && options.topicsSkipped) await optionalLoginWork(markTopicsSkipped, identity);
}

/** A user without topics chooses some, once in a while also in the middle of something else. */
export async function divertToTopics(run: Run): Promise<Outcome> {
  const { options, identity, isSigningIn, topicsCompleted } = run;
  const hasTopics = () => {
    const { topics, areTopicsUntold } = useUserStore.getState();
    return topics.length > 0 || areTopicsUntold;
  };
  const wereSkipped =
    identity && !hasTopics() && !topicsCompleted ? await optionalLoginWork(hasSkippedTopics, identity) : false;
  // Whoever has some is not asked for them, only because the app was closed before they had come.
  if (!hasTopics() && !wereSkipped) await run.topicsRead;
  if (!run.mayGoOn()) return STOP;
  // Who returns to the app while choosing, or typing a name, goes on with the sign-in that it belongs to: what made them
  // sign in waits for its end.
  const isOnItsPage = PAGES_OF_A_SIGN_IN.includes(NavigationService.getCurrentRoute()?.name);
  if (!isSigningIn && !topicsCompleted && isOnItsPage) return STOP;
  if (hasTopics() || topicsCompleted || wereSkipped || options.isRefresh) return;
  const { signInSource, socialNetwork, navigateBackAfterSignIn } = options;
  run.clock.paused('diverted_topics');
  NavigationService.navigateToTopics({ isSigningIn, signInSource, socialNetwork, navigateBackAfterSignIn });
  return STOP;
}
