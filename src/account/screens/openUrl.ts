import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { HOSTS } from '@/platform/hosts';
import { links } from '@/platform/links';

const POLICIES = `${HOSTS.www}/about/our-organization/our-policies-terms`;

/** Where the link stood, for the report of a page that nothing opens: the place's name, or its screen and row. */
type Origin = string | { readonly screen: string; readonly item: unknown };

/** Leaves the app for a page; a run that a machine drives stays in it. */
export async function openUrl(url: string, origin?: Origin): Promise<void> {
  if (__E2E__) return;
  if (await links.open(url).catch(() => false)) return;
  const error = new Error('Nothing opened the page');
  if (typeof origin === 'object') ErrorTracker.logError(error, { context: { error, ...origin } });
  else ErrorTracker.logError(origin ? `${origin}:OpenUrl` : 'OpenUrl', error);
}

export const openTosUrl = (origin?: Origin) => openUrl(`${POLICIES}/vyk-com-terms-of-use`, origin);
export const openPrivacyPolityUrl = (origin?: Origin) => openUrl(`${POLICIES}/privacy-policy`, origin);
