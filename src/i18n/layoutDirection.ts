import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { keyValue } from '@/platform/keyValue';
import { layoutDirection } from '@/platform/layoutDirection';
import { getSystemLocale, isRtlCode } from './locale';
import { localeNeighbours } from './neighbours';

const STORAGE_KEY = '@vyk/appliedLayoutDirection';
/** Lets the settings be written and the last touch be seen. */
const RESTART_DELAY_MS = 500;

/** Turns the layout round when the setting's language reads the other way, which takes a restart of the app. */
export function syncLayoutDirection(setting?: string | null): void {
  const followsDevice = !setting || setting === 'off' || setting === 'system';
  void setRTL(followsDevice ? getSystemLocale() : setting);
}

export async function setRTL(code: string): Promise<void> {
  const wanted = isRtlCode(code);
  if (wanted === (await readAppliedDirection())) return;

  const direction = wanted ? 'rtl' : 'ltr';
  try {
    await layoutDirection.force(direction);
  } catch (failure) {
    // The next start would be laid out as this one, so restarting would never end.
    ErrorTracker.logError('setRTL.force', failure);
    return;
  }
  try {
    await keyValue.set(STORAGE_KEY, direction);
  } catch (failure) {
    ErrorTracker.logError('setRTL.store', failure);
  }
  if (layoutDirection.isRtl() === wanted) return;
  localeNeighbours().closePlayers();
  setTimeout(() => layoutDirection.restart(), RESTART_DELAY_MS);
}

/** Whether the app is laid out from right to left, as far as it has arranged that itself. */
async function readAppliedDirection(): Promise<boolean> {
  try {
    const stored = await keyValue.get(STORAGE_KEY);
    if (stored === 'rtl') return true;
    if (stored === 'ltr') return false;
  } catch (failure) {
    ErrorTracker.logError('readAppliedDirection', failure);
  }
  return layoutDirection.isRtl();
}
