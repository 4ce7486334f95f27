import { createGenerationToken, type GenerationToken } from '@/core/stores/generationToken';
import { devicesApi } from '@/data/services/devicesApi';
import type { ApiResponse, HttpProblem } from '@/data/services/http';
import { type ProgressById, usePodcastInfoStore } from '../stores/progress';
import { useUserStore } from '../stores/user';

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

  constructor(response: ApiResponse | undefined, discardSent: () => void) {
    super(`sendActivity failed: ${response?.problem ?? 'NO_RESPONSE'}`);
    this.problem = response?.problem;
    this.status = response?.status;
    this.discardSent = discardSent;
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

let running: Promise<void> | undefined;

/**
 * Uploads likes, saves, watched talks and podcast progress that the service hasn't heard of, and then forgets exactly
 * what it sent. Rejects with a `SendActivityError` when the service doesn't take them. One upload at a time: on a slow
 * line a like could otherwise arrive after its own taking back.
 */
export function syncActivity(token: GenerationToken = createGenerationToken()): Promise<void> {
  const start = async () => {
    if (token.isCurrent()) await uploadPending(token);
  };
  const before = running?.catch(() => {});
  const upload = (before ? before.then(start) : start()).finally(() => {
    if (running === upload) running = undefined;
  });
  running = upload;
  return upload;
}

async function uploadPending(token: GenerationToken): Promise<void> {
  const { accessToken, activity } = useUserStore.getState();
  const podcasts = usePodcastInfoStore.getState().activity;
  const podcast_activities = generatePodcastActivityArray(podcasts ?? {});
  const isPending = [activity?.favorited, activity?.queued, activity?.watched, podcast_activities].some(
    (entries) => entries && entries.length > 0,
  );
  if (!accessToken || !isPending) return;

  const forgetSent = () => {
    // A stale answer: another user's entries are pending by now.
    if (!token.isCurrent() || useUserStore.getState().accessToken !== accessToken) return;
    useUserStore.getState().clearPendingActivity(activity);
    usePodcastInfoStore.getState().clearPendingActivity(podcasts);
  };
  const response = await devicesApi.sendActivity({ ...activity, podcast_activities }, accessToken);
  // Whatever its status: a gateway's "not found" is no refusal by the service.
  if (response && isPage(response)) {
    throw new SendActivityError({ ...response, ok: false, problem: 'UNKNOWN_ERROR' }, forgetSent);
  }
  if (!response?.ok) throw new SendActivityError(response, forgetSent);
  forgetSent();
}
