import { type ProgressById, usePodcastInfoStore } from '@/account/stores/progress';
import { useUserStore } from '@/account/stores/user';
import type { ActivityEntry, PendingActivity } from '@/core/userTypes';

export interface RecordedActivity {
  readonly activity: PendingActivity;
  readonly podcasts: ProgressById;
}

/** Entries are told apart by identity: the same like may be made, taken back and made again. */
const withNew = (known: readonly ActivityEntry[], present: readonly ActivityEntry[]): readonly ActivityEntry[] => {
  const added = present.filter((entry) => !known.includes(entry));
  return added.length > 0 ? [...known, ...added] : known;
};

/**
 * Collects, from now until it is stopped, what the user does, together with all that still waits for its upload. The
 * answer to a request that starts now may know of none of it, not even of what is uploaded while the answer is under way.
 */
export function recordActivity(): () => RecordedActivity {
  let { activity } = useUserStore.getState();
  let podcasts = usePodcastInfoStore.getState().activity;
  const unsubscribe = [
    useUserStore.subscribe(({ activity: present }) => {
      activity = {
        favorited: withNew(activity.favorited, present.favorited),
        queued: withNew(activity.queued, present.queued),
        watched: withNew(activity.watched, present.watched),
      };
    }),
    usePodcastInfoStore.subscribe(({ activity: present }) => {
      podcasts = { ...podcasts, ...present };
    }),
  ];
  return () => {
    for (const stop of unsubscribe) stop();
    return { activity, podcasts };
  };
}
