import { createGenerationToken, type GenerationToken } from '@/core/stores/generationToken';
import { devicesApi } from '@/data/services/devicesApi';
import type { ApiResponse, HttpProblem } from '@/data/services/http';
import { type ProgressById, usePodcastInfoStore } from '../stores/progress';
import { useUserStore } from '../stores/user';
import { onlySubjectOf, takeTurn } from './activityTurns';

const CONNECTIVITY_PROBLEMS: readonly unknown[] = ['NETWORK_ERROR', 'TIMEOUT_ERROR', 'CONNECTION_ERROR'];

/** Whether a failure says only that the device has no way to the service right now. */
export function isConnectivityProblem(value: unknown): boolean {
  return typeof value === 'object' && value !== null && 'problem' in value
    ? CONNECTIVITY_PROBLEMS.includes(value.problem)
    : false;
}

/** An upload that the service did not take. Everything it carried stays pending. */
export class SendActivityError extends Error {
  override readonly name = 'SendActivityError';
  readonly problem?: HttpProblem;
  readonly status?: number;
  /** Gives up on what this upload carried, as if it had been delivered. */
  readonly discardSent: () => void;
  /** The talk or episode that the upload was about; absent when it carried several. */
  readonly subject?: string;

  constructor(response: ApiResponse | undefined, discardSent: () => void, subject?: string) {
    super(`sendActivity failed: ${response?.problem ?? 'NO_RESPONSE'}`);
    this.problem = response?.problem;
    this.status = response?.status;
    this.discardSent = discardSent;
    this.subject = subject;
  }
}

/** `progress` as the service counts it: from 0 to 100. */
export function generatePodcastActivityArray(activity: ProgressById) {
  return Object.entries(activity).map(([id, fraction]) => ({ op: 'add' as const, id, progress: toPercent(fraction) }));
}

/** Binary fractions leave traces such as 56.00000000000001, which are no one's progress. */
const toPercent = (fraction: number) => Number((fraction * 100).toPrecision(15));

/** A page, such as the notice of a gateway or of maintenance, in place of the service's own answer. */
function isPage({ data, headers }: ApiResponse): boolean {
  return (
    /html/i.test(headers?.['content-type'] ?? '') || (typeof data === 'string' && /^\s*<(!doctype|html)/i.test(data))
  );
}

/** Whether an account has something to tell its service. */
export function isActivityPending(): boolean {
  const { accessToken, activity } = useUserStore.getState();
  const { favorited, queued, watched } = activity;
  const lists = [favorited, queued, watched, Object.keys(usePodcastInfoStore.getState().activity)];
  return Boolean(accessToken) && lists.some(({ length }) => length > 0);
}

let running: Promise<void> | undefined;

/**
 * Uploads likes, saves, watched talks and podcast progress that the service hasn't heard of, and then forgets exactly
 * what it sent. Rejects with a `SendActivityError` when the service doesn't take them. One upload at a time: on a slow
 * line a like could otherwise arrive after its own taking back. With `hadTurn` it carries what waits for one talk or
 * episode alone, each in its turn.
 */
export function syncActivity(token: GenerationToken = createGenerationToken(), hadTurn?: Set<string>): Promise<void> {
  const start = async () => {
    if (token.isCurrent()) await uploadPending(token, hadTurn);
  };
  const before = running?.catch(() => {});
  const upload = (before ? before.then(start) : start()).finally(() => {
    if (running === upload) running = undefined;
  });
  running = upload;
  return upload;
}

async function uploadPending(token: GenerationToken, hadTurn?: Set<string>): Promise<void> {
  const { accessToken, activity: all } = useUserStore.getState();
  if (!accessToken || !isActivityPending()) return;
  const pending = { activity: all, podcasts: usePodcastInfoStore.getState().activity };
  const sent = hadTurn ? takeTurn(pending, hadTurn) : pending;
  const { activity, podcasts } = sent;

  const forgetSent = () => {
    // A stale answer: another user's entries are pending by now.
    if (!token.isCurrent() || useUserStore.getState().accessToken !== accessToken) return;
    useUserStore.getState().clearPendingActivity(activity);
    usePodcastInfoStore.getState().clearPendingActivity(podcasts);
  };
  const podcast_activities = generatePodcastActivityArray(podcasts);
  const response = await devicesApi.sendActivity({ ...activity, podcast_activities }, accessToken);
  // Whatever its status: a gateway's "bad request" is no refusal by the service.
  if (response && isPage(response)) {
    throw new SendActivityError({ ...response, ok: false, problem: 'UNKNOWN_ERROR' }, forgetSent, onlySubjectOf(sent));
  }
  if (!response?.ok) throw new SendActivityError(response, forgetSent, onlySubjectOf(sent));
  forgetSent();
}
