import type { ModelCollection, ModelDatabase, Updater } from './modelDatabase';

/** The stored values of a record, by column. */
export type Raw = { id: string } & Record<string, unknown>;

/** The root of the model classes that an earlier release's object database was used through. */
export class Model {
  id = '';
  collection: ModelCollection | null = null;
  collections: unknown = null;
  database: ModelDatabase | null = null;
  _raw: Raw = { id: '' };

  prepareUpdate(_updater?: Updater): this {
    return this;
  }
  prepareDestroyPermanently(): this {
    return this;
  }
  async update(_updater?: Updater): Promise<void> {}
  async destroyPermanently(): Promise<void> {}
  experimentalSubscribe(_listener: (isDeleted: boolean) => void): () => void {
    return () => {};
  }
}
