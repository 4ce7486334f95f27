/**
 * Tells the marketing profile what interests the user, once they have finished choosing. What it doesn't take now it hears
 * with the next start or sign-in: see `tellTopics`.
 */
import { optionalLoginWork } from '@/account/flows/helpers';
import { rememberEmptiedTopics } from '@/account/flows/skippedTopics';
import { noteTopicsTold } from '@/account/flows/tellTopics';
import { updateTopics } from '@/account/flows/topics';
import { SailthruClient } from '@/account/sailthru';
import { useUserStore } from '@/account/stores/user';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { toError } from '@/core/toError';

/** After the last tap. */
const PAUSE_MS = 2_500;

interface Choice {
  /** Whose profile it belongs to; without an address there is none. */
  readonly email: string | null | undefined;
  readonly topics: readonly string[];
}

function readChoice(): Choice {
  const { profile, email, topics } = useUserStore.getState();
  return { email: profile?.email || email, topics };
}

/** For one visit to the page: one write at a time, and the newest choice alone waits for its end. */
export function createInterestsSync() {
  let pause: ReturnType<typeof setTimeout> | undefined;
  let isWriting = false;
  let waiting: Choice | undefined;

  async function write(choice: Choice): Promise<void> {
    isWriting = true;
    for (let next: Choice | undefined = choice; next; next = waiting) {
      waiting = undefined;
      // Somebody else may have signed in while it waited.
      if (!next.email || next.email !== readChoice().email) continue;
      try {
        if (await SailthruClient.updateProfileTopics(updateTopics(next.topics))) noteTopicsTold(next.topics);
      } catch (error) {
        ErrorTracker.logError(toError(error), {
          context: { screen: 'UserTopics', action: 'syncTopics' },
        });
      }
    }
    isWriting = false;
  }

  function end(): void {
    pause = undefined;
    if (isWriting) waiting = readChoice();
    else void write(readChoice());
  }

  return {
    /** The user has just changed something. */
    restart(): void {
      void optionalLoginWork(rememberEmptiedTopics);
      clearTimeout(pause);
      pause = setTimeout(end, PAUSE_MS);
    },
    /** The page closes: what was changed last is sent at once. */
    flush(): void {
      if (pause === undefined) return;
      clearTimeout(pause);
      end();
    },
  };
}
