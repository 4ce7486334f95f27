import { useSyncExternalStore } from 'react';

/** Named switches that a build for end-to-end tests could turn on. In this build all are off. */
export type E2EFlag = 'pinVocariControls' | 'pinVocariPill';

const flags: Partial<Record<E2EFlag, boolean>> = {};
const listeners = new Set<() => void>();

export function isE2EFlagEnabled(name: E2EFlag): boolean {
  return flags[name] ?? false;
}

export function subscribeToE2EFlags(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export function applyE2EFlagsFromUrl(_url: string): void {}

export function initE2EFlags(): void {}

export function useE2EFlag(name: E2EFlag): boolean {
  return useSyncExternalStore(subscribeToE2EFlags, () => isE2EFlagEnabled(name));
}
