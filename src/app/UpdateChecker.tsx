/*
 * Asks whether the store has a newer version and, if so, shows an alert whose button opens the
 * store page. The component runs the check once its feature flag is on, in production builds only;
 * the hook gives the same check to other callers without those two conditions.
 */
import { useCallback, useEffect } from 'react';
import { t } from '@/i18n/t';
import { alert } from '@/platform/alert';
import { facts } from '@/platform/facts';
import { links } from '@/platform/links';
import { storeVersion } from '@/platform/storeVersion';
import { useFeatureFlags } from './useFeatureFlags';

export function useVersionChecker() {
  const checkNewVersions = useCallback(async () => {
    try {
      const isUpdateNeeded = await storeVersion.isUpdateNeeded(facts.facts.applicationId);
      const page = storeVersion.pageAddress(facts.facts.applicationId);
      const isPageThere = await links.canOpen(page);
      // Both must hold: with no page that can be opened, the alert's button would lead nowhere.
      if (!isUpdateNeeded || !isPageThere) return;
      alert.show(t('update.title'), t('update.description'), [
        { text: t('common.cancel'), style: 'destructive' },
        { text: t('update.label'), onPress: () => void links.open(page) },
      ]);
    } catch (error) {
      console.log('ERROR::', error);
    }
  }, []);
  return { checkNewVersions };
}

/** Offers a newer version of the app, where the maker has switched that on. */
export function UpdateChecker() {
  const { updatePopupDisplayed } = useFeatureFlags();
  const { checkNewVersions } = useVersionChecker();
  useEffect(() => {
    if (updatePopupDisplayed && __PROD__) void checkNewVersions();
  }, [updatePopupDisplayed, checkNewVersions]);
  return null;
}
