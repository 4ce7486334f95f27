import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { HOSTS } from '@/platform/hosts';
import { links } from '@/platform/links';

const POLICIES = `${HOSTS.www}/about/our-organization/our-policies-terms`;

/** Leaves the app for a page; a run that a machine drives stays in it. */
export async function openUrl(url: string, context?: string): Promise<void> {
  if (__E2E__) return;
  const isOpen = await links.open(url).catch(() => false);
  if (!isOpen) ErrorTracker.logError(context ? `${context}:OpenUrl` : 'OpenUrl', new Error('Nothing opened the page'));
}

export const openTosUrl = (context?: string) => openUrl(`${POLICIES}/vyk-com-terms-of-use`, context);
export const openPrivacyPolityUrl = (context?: string) => openUrl(`${POLICIES}/privacy-policy`, context);
