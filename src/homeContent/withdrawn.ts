/** Talks that have left the catalogue: a card of theirs would lead nowhere. */
import type { Sight } from './sight';
import { talkIdsOf, withoutTalks } from './snapshot';
import type { HomeState } from './state';
import type { HomeStorage } from './storage';
import type { Surroundings } from './surroundings';

interface Partners {
  readonly home: HomeState;
  readonly storage: HomeStorage;
  readonly surroundings: Surroundings;
  readonly sight: Sight;
}

export type Withdrawals = ReturnType<typeof createWithdrawals>;

export function createWithdrawals({ home, storage, surroundings, sight }: Partners) {
  return {
    /** To be called after a sync. They leave the stored home at once, and the page when nobody looks at it. */
    async remove(): Promise<void> {
      const { snapshot } = home.get();
      if (!snapshot || !surroundings.findTalks) return;
      const isSameHome = home.generationGuard();
      const ids = talkIdsOf(snapshot.data);
      const found = new Set(await surroundings.findTalks(ids));
      const gone = new Set(ids.filter((id) => !found.has(id)));
      if (gone.size === 0 || !isSameHome()) return;
      await storage.removeTalks(snapshot, gone);
      const { snapshot: present } = home.get();
      if (!present || !isSameHome()) return;
      home.publish({ snapshot: { ...present, data: withoutTalks(present.data, gone) } });
      sight.showStored();
    },
  };
}
