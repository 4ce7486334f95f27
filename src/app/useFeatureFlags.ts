/*
 * Gives a component experiment flags from its first drawing on and replaces them as newer ones
 * arrive. Stored flags take the place of the defaults and live ones the place of both; the live
 * ones are also written to storage, where the next run finds them. Beside this, the client is told
 * the attributes of user and device.
 */
import { useEffect, useRef, useState } from 'react';
import { useUserStore } from '@/account/stores/user';
import { useTypedGrowthBook } from '@/analytics/experiments';
import { type ExperimentFlags, useGrowthbookFlags } from '@/analytics/useGrowthbookFlags';
import { GROWTHBOOK_DEFAULT_FLAGS, GROWTHBOOK_FLAGS_STORAGE_KEY, GROWTHBOOK_UUID_COOKIE_NAME } from '@/core/constants';
import { useAppLocale } from '@/i18n/LocaleProvider';
import { facts } from '@/platform/facts';
import { keyValue } from '@/platform/keyValue';

/** Tells the experiments client who and where the user is. */
function useTargetingAttributes(): void {
  const client = useTypedGrowthBook();
  // Without a profile a constant stands in for the user, so the joined id then differs only by
  // device.
  const user = useUserStore((state) => state.profile?.id) ?? GROWTHBOOK_UUID_COOKIE_NAME;
  const loggedIn = useUserStore((state) => state.isAuthenticated);
  const locale = useAppLocale();
  useEffect(() => {
    // Set by the cleanup when a dependency changes, so a device id that arrives late can't send
    // outdated attributes.
    let isSuperseded = false;
    const tell = async () => {
      const deviceId = await facts.uniqueId();
      if (isSuperseded) return;
      await client.setAttributes({
        id: `${user}_${deviceId}`,
        deviceId,
        platform: 'android',
        platformVersion: String(facts.facts.apiLevel),
        locale,
        loggedIn,
      });
    };
    tell().catch((error) => console.error('[GrowthBook] Failed to set attributes', error));
    return () => {
      isSuperseded = true;
    };
  }, [client, user, locale, loggedIn]);
}

function parseStored(text: string | null): ExperimentFlags {
  if (text === null) return GROWTHBOOK_DEFAULT_FLAGS;
  try {
    // Defaults come first, so a flag missing from the stored text keeps a value: {a: 1, b: 2} with
    // a stored {a: 3} gives {a: 3, b: 2}.
    return { ...GROWTHBOOK_DEFAULT_FLAGS, ...(JSON.parse(text) as Partial<ExperimentFlags>) };
  } catch (error) {
    console.error('[GrowthBook] Failed to parse stored flags', error);
    return GROWTHBOOK_DEFAULT_FLAGS;
  }
}

/** The experiment flags, at once: built in, then those of the last run, then the live ones. */
export function useFeatureFlags(): ExperimentFlags {
  useTargetingAttributes();
  const { flags: live, ready } = useGrowthbookFlags();
  const [flags, setFlags] = useState<ExperimentFlags>(GROWTHBOOK_DEFAULT_FLAGS);
  const isLive = useRef(false);

  useEffect(() => {
    keyValue
      .get(GROWTHBOOK_FLAGS_STORAGE_KEY)
      .then((text) => {
        // Storage may answer after the live flags have come, and older ones must not replace them.
        if (!isLive.current) setFlags(parseStored(text));
      })
      .catch((error) => console.error('[GrowthBook] Failed to read stored flags', error));
  }, []);

  useEffect(() => {
    if (!ready) return;
    isLive.current = true;
    setFlags(live);
    keyValue
      .set(GROWTHBOOK_FLAGS_STORAGE_KEY, JSON.stringify(live))
      .catch((error) => console.error('[GrowthBook] Failed to persist flags', error));
  }, [ready, live]);
  return flags;
}
