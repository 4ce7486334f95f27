import type { ActivityEntry, PendingActivity } from '@/core/userTypes';
import type { ProgressById } from '../stores/progress';

/** What the service hasn't heard of yet. */
export interface Pending {
  readonly activity: PendingActivity;
  readonly podcasts: ProgressById;
}

/** The lists of an earlier release may hold null. */
const subjectOfTalk = (entry: ActivityEntry | null) => `talk ${entry?.id}`;
const subjectOfEpisode = (id: string) => `episode ${id}`;

/** The talks and episodes that something waits for, the newest first. */
function subjectsOf({ activity: { favorited, queued, watched }, podcasts }: Pending): readonly string[] {
  const lists = [favorited, queued, watched].map((entries) => entries.map(subjectOfTalk));
  // Each list ends with its newest.
  return [...lists, Object.keys(podcasts).map(subjectOfEpisode)]
    .flatMap((subjects) => subjects.map((subject, at) => ({ subject, age: subjects.length - at })))
    .sort((one, other) => one.age - other.age)
    .map(({ subject }) => subject);
}

/** The talk or episode that something waits for, where it is only one. */
export function onlySubjectOf(pending: Pending): string | undefined {
  const [subject, ...others] = new Set(subjectsOf(pending));
  return others.length === 0 ? subject : undefined;
}

/**
 * What waits for one talk or episode: the newest that isn't in `hadTurn`, where it is from now on. When all have had their
 * turn, it begins anew.
 */
export function takeTurn(pending: Pending, hadTurn: Set<string>): Pending {
  const subjects = subjectsOf(pending);
  if (subjects.every((subject) => hadTurn.has(subject))) hadTurn.clear();
  const subject = subjects.find((one) => !hadTurn.has(one)) ?? '';
  hadTurn.add(subject);
  const { favorited, watched, queued } = pending.activity;
  const ofSubject = (entries: readonly ActivityEntry[]) => entries.filter((entry) => subjectOfTalk(entry) === subject);
  const episodes = Object.entries(pending.podcasts).filter(([id]) => subjectOfEpisode(id) === subject);
  return {
    activity: { favorited: ofSubject(favorited), watched: ofSubject(watched), queued: ofSubject(queued) },
    podcasts: Object.fromEntries(episodes),
  };
}
