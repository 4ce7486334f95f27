/*
 * Writes fields to a zustand store only if at least one differs by Object.is; a newly built object
 * or array therefore counts as a change even when its contents are equal.
 */
import type { StoreApi } from 'zustand';

/** Nobody hears of a value that was there already. */
export function update<S extends object>(store: StoreApi<S>, next: Partial<S>): void {
  const state = store.getState();
  if ((Object.keys(next) as (keyof S)[]).some((key) => !Object.is(state[key], next[key]))) store.setState(next);
}

export const setter =
  <S extends object, K extends keyof S>(store: StoreApi<S>, key: K) =>
  (value: S[K]): void =>
    update(store, { [key]: value } as unknown as Partial<S>);
