/** The account's record as the devices service keeps it. */
import type { UserProfile } from '@/account/stores/userTypes';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { devicesApi } from '@/data/services/devicesApi';
import { reduceToIds } from './helpers';

type TalkList = Parameters<typeof reduceToIds>[0];

/** The record with talk ids in place of the service's lists, newest first. Throws when one of the lists is missing. */
export function withTalkIds(answer: Readonly<Record<string, unknown>>): UserProfile {
  const idsOf = (name: string) => reduceToIds(answer[name] as TalkList);
  return {
    ...answer,
    favorites: idsOf('favorites').reverse(),
    queue: idsOf('queue').reverse(),
    watched: idsOf('watched'),
  };
}

/** Nothing when the service gives no answer, which is reported. */
export async function getProfile(accessToken: string): Promise<UserProfile | undefined> {
  const { ok, data, status, problem = 'UNKNOWN_ERROR' } = await devicesApi.getProfile(accessToken);
  if (ok) return withTalkIds(data ?? {});
  ErrorTracker.logError(new Error('Profile request failed'), { context: 'getProfile', status, problem });
  return undefined;
}
