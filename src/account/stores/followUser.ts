import type { PersistedStore } from './persist';
import { isRecord, type RecordStorage, type StoredRecord } from './recordStorage';
import { isUserHidden, ownerAtStart, storedOwner, takeAlong, useUserStore } from './user';

/** Data of the user that has a record of its own. */
export interface Owned {
  /** The account that it belongs to; null for a guest and on the first tour. */
  readonly owner: string | null;
  /** By account: what waits for those who have left, see `returning`. */
  readonly left?: Readonly<Record<string, unknown>>;
}

interface Rules<S> {
  /** What the store holds of nobody. */
  readonly nothing: Partial<S>;
  /** What a guest's data loses when it joins an account. */
  readonly joining?: Partial<S>;
  /** Lays what an account had left here over what is there when it comes back. Without it, nothing waits for anybody. */
  readonly returning?: (left: Partial<S>, present: Partial<S>) => Partial<S>;
}

interface Following<S> {
  /** To be stored with: of a record, only what belongs to the present user arrives. */
  readonly storage: RecordStorage;
  /** From here on the store empties itself when its user leaves. */
  follow(store: PersistedStore<S>): void;
}

/**
 * Ties a store to the user store's owner, so that a kill between the two records, a backup or a late read never shows one
 * person's data to another. What a guest did joins the account that they sign in to.
 */
export function followUser<S extends Owned>(
  records: RecordStorage,
  { nothing, joining = {}, returning }: Rules<S>,
  join: (saved: Partial<S>, early: Partial<S>) => Partial<S>,
): Following<S> {
  /** Of a user who is neither shown nor forgotten for now. */
  let hidden: Partial<S> | undefined;

  const dataOf = (state: Partial<S>) =>
    Object.fromEntries(Object.keys(nothing).map((name) => [name, state[name as keyof S]])) as Partial<S>;

  /** The state once the present user goes on with it. The user's own record knows for whom something waits here. */
  const handOver = (state: Partial<S>): Partial<S> => {
    const { owner, unsent } = useUserStore.getState();
    const before = state.owner ?? null;
    const isSame = before === owner;
    const present = isSame || before === null ? state : { ...state, ...nothing };
    if (!returning) return { ...present, owner };
    const left = {
      ...(isRecord(state.left) && state.left),
      ...(!isSame && before !== null && { [before]: dataOf(state) }),
    };
    const theirs = isSame || owner === null ? undefined : left[owner];
    const waiting = Object.entries(left).filter(([account]) => account !== owner && account in unsent);
    return {
      ...present,
      ...(isRecord(theirs) && returning(theirs as Partial<S>, present)),
      left: Object.fromEntries(waiting),
      owner,
    };
  };

  const readStored = (state: Partial<S>): Partial<S> => {
    const isJoining = state.owner === null && useUserStore.getState().owner !== null;
    return handOver(isJoining ? { ...state, ...joining } : state);
  };

  return {
    storage: {
      ...records,
      async read() {
        const record = await records.read();
        await useUserStore.persist.loaded();
        if (!record) return null;
        // Records without an owner are older, and belong to whoever the user's own record names.
        const state = { owner: ownerAtStart() ?? null, ...record.state } as Partial<S>;
        if (!isUserHidden()) return { ...record, state: readStored(state) } as StoredRecord;
        hidden = state;
        return null;
      },
      async write(record) {
        if (hidden) return;
        const { owner } = record.state;
        // Data that changes hands goes to the device with the user's own record.
        if (owner !== storedOwner()) await useUserStore.persist.saved();
        // Where another one goes on with this phone meanwhile, their data is written next.
        if (owner === useUserStore.getState().owner) await records.write(record);
      },
    },
    follow(store) {
      const adapt = () => {
        if (hidden && !isUserHidden()) {
          const returned = readStored(hidden);
          hidden = undefined;
          store.setState(join(returned, store.getState()));
        }
        if (store.getState().owner !== useUserStore.getState().owner) store.setState(handOver(store.getState()));
      };
      adapt();
      useUserStore.subscribe(adapt);
      takeAlong(() => {
        if (hidden || !store.persist.hasHydrated()) return {};
        return { [records.key]: { state: { ...store.getState() } as Record<string, unknown>, version: 0 } };
      });
    },
  };
}
