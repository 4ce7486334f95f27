import type { StoreApi } from 'zustand';
import type { RecordStorage, StoredRecord } from './recordStorage';
import { isUserHidden, ownerAtStart, useUserStore } from './user';

/** Data of the user that has a record of its own. */
export interface Owned {
  /** The account that it belongs to; null for a guest and on the first tour. */
  readonly owner: string | null;
}

interface Following<S> {
  /** To be stored with: of a record, only what belongs to the present user arrives. */
  readonly storage: RecordStorage;
  /** From here on the store empties itself when its user leaves. */
  follow(store: Pick<StoreApi<S>, 'getState' | 'setState'>): void;
}

/**
 * Ties a store to the user store's owner, so that a kill between the two records, a backup or a late read never shows one
 * person's data to another. What a guest did joins the account that they sign in to.
 */
export function followUser<S extends Owned>(
  records: RecordStorage,
  /** What the store holds of nobody; and what a guest's data loses when it joins an account. */
  { nothing, joining = {} }: { readonly nothing: Partial<S>; readonly joining?: Partial<S> },
  join: (saved: Partial<S>, early: Partial<S>) => Partial<S>,
): Following<S> {
  /** Of a user who is neither shown nor forgotten for now. */
  let hidden: StoredRecord['state'] | undefined;

  let storedOwner: unknown;

  const ofPresentUser = (state: StoredRecord['state']): StoredRecord['state'] => {
    const { owner } = useUserStore.getState();
    if (state.owner === owner) return state;
    return state.owner === null ? { ...state, ...joining, owner } : { owner };
  };

  return {
    storage: {
      ...records,
      async read() {
        const record = await records.read();
        await useUserStore.persist.loaded();
        if (!record) return null;
        // Records without an owner are older, and belong to whoever the user's own record names.
        const state = { owner: ownerAtStart() ?? null, ...record.state };
        storedOwner = state.owner;
        if (!isUserHidden()) return { ...record, state: ofPresentUser(state) };
        hidden = state;
        return null;
      },
      async write(record) {
        if (hidden) return;
        // The user's own record goes first: killed in between, whoever it still names has lost nothing here.
        if (record.state.owner !== storedOwner) await useUserStore.persist.saved().catch(() => {});
        await records.write(record);
        storedOwner = record.state.owner;
      },
    },
    follow(store) {
      const adapt = () => {
        const { owner } = useUserStore.getState();
        if (hidden && !isUserHidden()) {
          const returned = ofPresentUser(hidden) as Partial<S>;
          hidden = undefined;
          store.setState(join(returned, store.getState()));
        }
        const before = store.getState().owner;
        if (before !== owner) store.setState({ ...(before !== null && nothing), owner } as Partial<S>);
      };
      adapt();
      useUserStore.subscribe(adapt);
    },
  };
}
