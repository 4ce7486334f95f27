import { SqliteError } from '@/platform/sqlite/error';

/** Texts for the screen that replaces the app when its database cannot be opened. */
export const Errors = {
  GENERIC: 'error.appUnavailable.database.setupGeneric',
  /** A stem: its texts end in 1 (what happened) and 2 (what to do). */
  SETUP_NO_ENOUGH_STORAGE: 'error.appUnavailable.database.setupNoEnoughStorage',
  /** Another tab of the browser has the app open: nothing is broken, and closing that one helps. */
  IN_USE: 'unavailableAppError.description',
} as const;

export type DatabaseSetupErrorKey = (typeof Errors)[keyof typeof Errors];

const OUT_OF_STORAGE = /SQLITE_FULL|database or disk is full|ENOSPC|no space left|not enough (free )?(space|storage)/i;

export function getDatabaseSetupErrorKey(error: unknown): DatabaseSetupErrorKey {
  if (error instanceof SqliteError) {
    // A browser words a full disk in its own way.
    if (error.reason === 'full') return Errors.SETUP_NO_ENOUGH_STORAGE;
    if (error.reason === 'inUse') return Errors.IN_USE;
  }
  const text = error instanceof Error ? error.message : String(error ?? '');
  return OUT_OF_STORAGE.test(text) ? Errors.SETUP_NO_ENOUGH_STORAGE : Errors.GENERIC;
}
