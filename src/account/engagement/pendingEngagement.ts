/**
 * A like, save or download tried without an account: it waits for the sign-in and is done then, never undone.
 */
import { create } from 'zustand';
import { useDownloadStore } from '@/account/stores/downloads';
import { useUserStore } from '@/account/stores/user';
import type { EngagementEvent } from '@/core/userTypes';
import { tellOfDownload, tellOfSave } from './toasts';

export type EngagementExtras = Readonly<Record<string, unknown>> & {
  readonly sourceContext?: string;
  /** For downloads: cellular data may be used. */
  readonly expensive?: boolean;
};

export interface PendingEngagement {
  readonly videoId: string;
  readonly action: 'save' | 'like' | 'downloadAdd';
  /** After signing in, the user returns to the talk when it was tried there. */
  readonly origin: 'talkScreen' | 'other';
  readonly extras: EngagementExtras;
}

interface PendingEngagementState {
  readonly pending: PendingEngagement | null;
  setPending(pending: PendingEngagement): void;
  clearPending(): void;
  /** Hands it over once. */
  consumePending(): PendingEngagement | null;
}

export const usePendingEngagementStore = create<PendingEngagementState>((set, get) => ({
  pending: null,
  setPending: (pending) => set({ pending }),
  clearPending: () => set({ pending: null }),
  consumePending() {
    const { pending } = get();
    if (pending) set({ pending: null });
    return pending;
  },
}));

export interface EngagementToPerform {
  readonly videoId: string | number;
  readonly action: string;
  readonly extras: EngagementExtras;
  readonly handleEngagement: (id: string, action: string, extras?: EngagementExtras) => Promise<void>;
  readonly addToQueue: (id: string, isExpensive?: boolean, sourceContext?: string) => void;
  readonly isAlreadyEngaged?: boolean;
}

export async function performEngagement({
  videoId,
  action,
  extras,
  handleEngagement,
  addToQueue,
  isAlreadyEngaged = false,
}: EngagementToPerform): Promise<void> {
  if (isAlreadyEngaged) return;
  const id = String(videoId);
  if (action === 'downloadAdd') {
    addToQueue(id, Boolean(extras.expensive), extras.sourceContext);
    tellOfDownload(id, 'started');
  }
  await handleEngagement(id, action, extras);
}

export async function replayPendingEngagement({ pending }: { readonly pending: PendingEngagement }): Promise<void> {
  const { downloads, addToQueue } = useDownloadStore.getState();
  const { handleEngagement, savedList, likedList } = useUserStore.getState();
  const isAlreadyEngaged = {
    save: savedList.map(String).includes(pending.videoId),
    like: likedList.map(String).includes(pending.videoId),
    downloadAdd: pending.videoId in downloads,
  }[pending.action];
  await performEngagement({ ...pending, handleEngagement, addToQueue, isAlreadyEngaged });
}

/** Tells of a talk that was saved; runs after the store has changed. */
export function handleEngagement({ action, id }: EngagementEvent): void {
  if (action === 'save') tellOfSave(id, useUserStore.getState().savedList.includes(id));
}
