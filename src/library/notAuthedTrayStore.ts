/*
 * Remembers by key which trays were dismissed and keeps that record in storage; apart from this,
 * it tests a cookie for the session's signature. Changes replace the `dismissed` object instead of
 * altering it, so subscribers notice them.
 */
import { create } from 'zustand';
import { persist } from '@/account/stores/persist';
import { isRecord, recordStorage } from '@/account/stores/recordStorage';

export const NOT_AUTHED_TRAY_STORAGE_KEY = 'not-authed-tray';

interface NotAuthedTrayState {
  /** What somebody answered with "Maybe later", by the tray's key. */
  readonly dismissed: Readonly<Record<string, true>>;
  isDismissed(key: string): boolean;
  dismiss(key: string): void;
  clear(key: string): void;
}

const store = create<NotAuthedTrayState>()((set, get) => ({
  dismissed: {},
  isDismissed: (key) => get().dismissed[key] === true,
  dismiss: (key) => set({ dismissed: { ...get().dismissed, [key]: true } }),
  clear(key) {
    // Takes the key out by copying the rest. An unknown key sets nothing, so no subscriber is
    // woken.
    const { [key]: known, ...dismissed } = get().dismissed;
    if (known) set({ dismissed });
  },
}));

export const useNotAuthedTrayStore = persist(store, {
  storage: recordStorage(NOT_AUTHED_TRAY_STORAGE_KEY),
  // Joins the saved record with what was dismissed before it was loaded, so an early answer isn't
  // lost. Anything saved that isn't a record counts as empty.
  merge: (saved, early) => ({
    dismissed: { ...(isRecord(saved.dismissed) ? (saved.dismissed as Record<string, true>) : {}), ...early.dismissed },
  }),
});

/** The watch history is answered only to a session that carries this signature. */
export const isSessionCookieComplete = (cookie: string | null | undefined): boolean =>
  /(^|;\s*)_zqw_iemp_hri=/.test(cookie ?? '');
