// Does nothing in this app: see BaseModel.ts.
import type { ModelCollection } from './BaseModel';
import { BaseModel } from './BaseModel';

const extended = new WeakSet<ModelCollection>();

/** A table that fills another one from a cache: whoever observes the parent table hears of its changes too. */
export class BaseModelFromCacheSync extends BaseModel {
  static tableParent = '';

  static override getCollection(): ModelCollection | undefined {
    // biome-ignore lint/complexity/noThisInStatic: each model class works on its own table.
    const { database, table, tableParent } = this;
    const collection = database?.get(table);
    const parent = database?.get(tableParent);
    if (!collection || !parent || extended.has(collection)) return collection;
    extended.add(collection);
    const { applyChanges, notify } = collection;
    collection.applyChanges = (changes) => {
      applyChanges.call(collection, changes);
      for (const { record } of changes) void parent.find(record.id).catch(() => {});
    };
    collection.notify = (changes) => {
      notify.call(collection, changes);
      parent.notify(changes);
      for (const { tables, notify: tell } of database?.observers ?? []) if (tables.includes(tableParent)) tell();
    };
    return collection;
  }
}
