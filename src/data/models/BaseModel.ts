// Does nothing in this app: the ways of an earlier release's object database, which no screen has. See `data/queries`.
// biome-ignore-all lint/complexity/noThisInStatic: each model class works on its own table.

import { recordNotFoundBy } from './missingRecord';
import { type Condition, Q } from './Q';

/** The stored values of a record, by column. */
export type Raw = { id: string } & Record<string, unknown>;

/** The root of the model classes that an earlier release's object database was used through. */
export class Model {
  id = '';
  /**
   * The second way to a database: `writeWith` goes through it when the record has none of its own.
   */
  collection: ModelCollection | null = null;
  collections: unknown = null;
  database: ModelDatabase | null = null;
  _raw: Raw = { id: '' };

  /**
   * Here in the root the updater is not called and the record comes back unchanged, so the result
   * can still be handed to a batch.
   */
  prepareUpdate(_updater?: Updater): this {
    return this;
  }
  prepareDestroyPermanently(): this {
    return this;
  }
  async update(_updater?: Updater): Promise<void> {}
  async destroyPermanently(): Promise<void> {}
  /**
   * The listener is not called here, and the function returned has nothing to stop.
   */
  experimentalSubscribe(_listener: (isDeleted: boolean) => void): () => void {
    return () => {};
  }
}

/** What model classes ask of a database of objects. This app has none: its content is read through `data/queries`. */
export interface ModelDatabase {
  /**
   * Undefined for a table it does not know. Reads by id take that as not found, while queries and
   * creation throw.
   */
  get(table: string): ModelCollection | undefined;
  read<T>(work: () => Promise<T>): Promise<T>;
  write<T>(work: () => Promise<T>): Promise<T>;
  batch(...records: readonly BaseModel[]): Promise<void>;
  /** Observers of whole tables. */
  readonly observers?: readonly { readonly tables: readonly string[]; notify(): void }[];
}

export interface ModelCollection {
  readonly database: ModelDatabase;
  /** Rejects when there is no such record. */
  find(id: string): Promise<BaseModel>;
  query(...conditions: readonly Condition[]): {
    fetch(): Promise<readonly BaseModel[]>;
    observe(): Stream<readonly BaseModel[]>;
  };
  create(builder: Updater): Promise<BaseModel>;
  /**
   * Unlike `create` this returns the record at once, to be handed to `batch` later.
   */
  prepareCreate(builder: Updater): BaseModel;
  /** Brings its cached records up to date. */
  applyChanges(changes: readonly RecordChange[]): void;
  notify(changes: readonly RecordChange[]): void;
}

export interface RecordChange {
  readonly type: 'created' | 'updated' | 'destroyed';
  readonly record: BaseModel;
}

/**
 * Changes the record in place; nothing is returned.
 */
export type Updater = (record: BaseModel) => void;

export interface Stream<T> {
  /** Returns the way to stop. */
  subscribe(next: (value: T) => void, complete?: () => void): () => void;
}

type Id = string | number;

/**
 * Null and undefined become empty text and not the words `null` or `undefined`. The number 0 is a
 * real id and gives `0`.
 */
const textOf = (id: Id | null | undefined): string => (id === null || id === undefined ? '' : String(id));

/**
 * Callers that are not async, such as `writeBatch` and `create`, throw at the call itself and do
 * not return a rejected promise.
 */
function openDatabase({ database, table }: typeof BaseModel): ModelDatabase {
  if (!database) throw new Error(`No database for ${table}`);
  return database;
}

function openCollection(model: typeof BaseModel): ModelCollection {
  const collection = model.getCollection();
  if (!collection) throw new Error(`No collection ${model.table}`);
  return collection;
}

/**
 * A lookup by id does not reject: a missing collection and any failure of `find` both come out as
 * undefined. Callers cannot tell a failed read from a missing record.
 */
const findById = (model: typeof BaseModel, id: string): Promise<BaseModel | undefined> =>
  model
    .getCollection()
    ?.find(id)
    .catch(() => undefined) ?? Promise.resolve(undefined);

async function findOnly(model: typeof BaseModel, column: string, value: unknown): Promise<BaseModel | undefined> {
  const [record, ...others] = await model.fetchBy(column, value, Q.take(1));
  return others.length === 0 ? record : undefined;
}

/**
 * Prefers the record's own database to that of its collection. With neither, the promise rejects
 * and `work` does not run.
 */
function writeWith({ database, collection }: BaseModel, work: () => Promise<void>): Promise<void> {
  const writer = database ?? collection?.database;
  return writer ? writer.write(work) : Promise.reject(new Error('The record has no database'));
}

/** Finds and writes the records of one table. Each model class names its own. */
export class BaseModel extends Model {
  /**
   * Subclasses inherit the value. Setting it on `BaseModel` serves them all, while setting it on a
   * subclass covers up the shared one for that class and those below it.
   */
  static database: ModelDatabase | undefined;
  /**
   * A subclass has to give its own name: collection lookups, error texts and reports of missing
   * records all use it.
   */
  static table = '';
  static readonly notFounds: readonly unknown[] = [];

  static setDatabase(database: ModelDatabase): void {
    this.database = database;
  }
  static getCollection(): ModelCollection | undefined {
    return this.database?.get(this.table);
  }
  static registerNotFound(id: Id): void {
    this.registerNotFoundBy('id', id);
  }
  static registerNotFoundBy(column: string, value: unknown): void {
    recordNotFoundBy({ fieldName: column, value: textOf(value as Id), tableName: this.table });
  }

  static readBatch(...records: readonly BaseModel[]): Promise<void> {
    const database = openDatabase(this);
    return database.read(() => database.batch(...records));
  }
  static writeBatch(...records: readonly BaseModel[]): Promise<void> {
    const database = openDatabase(this);
    return database.write(() => database.batch(...records));
  }
  static async createOrUpdate(id: Id, updater: Updater): Promise<BaseModel> {
    const record = await this.prepareCreateOrUpdate(id, updater);
    await this.writeBatch(record);
    return record;
  }
  /**
   * Looks the record up quietly and prepares either an update or a creation. Nothing is written
   * until the result goes into a batch, as `createOrUpdate` does.
   */
  static async prepareCreateOrUpdate(id: Id, updater: Updater): Promise<BaseModel> {
    const key = textOf(id);
    const known = key ? await this.findIfExists(key) : undefined;
    // The id is set after the updater has run, so an updater cannot move the record to another id.
    const write: Updater = (record) => {
      updater(record);
      record._raw.id = key;
    };
    return known ? known.prepareUpdate(write) : this.prepareCreate(write);
  }
  static prepareCreate(builder: Updater): BaseModel {
    return openCollection(this).prepareCreate(builder);
  }
  static async update(id: Id, updater: Updater): Promise<void> {
    await openDatabase(this).read(async () => (await this.findIfExists(id))?.update(updater));
  }
  static create(builder: Updater): Promise<BaseModel> {
    return openDatabase(this).write(() => openCollection(this).create(builder));
  }

  static query(...conditions: readonly Condition[]) {
    return openCollection(this).query(...conditions);
  }
  /**
   * An array matches any of its values, anything else has to be equal: `['3', '7']` turns into
   * `Q.oneOf`, `'3'` is passed as it is.
   */
  static queryFetchBy(column: string, value: unknown, ...conditions: readonly Condition[]) {
    return this.query(Q.where(column, Array.isArray(value) ? Q.oneOf(value) : value), ...conditions);
  }
  /**
   * An empty list stands for the whole table, not for no records. Check for emptiness first if
   * that is not what you want.
   */
  static async fetch(ids: readonly Id[] = []): Promise<readonly BaseModel[]> {
    return ids.length > 0 ? this.fetchBy('id', ids) : this.query().fetch();
  }
  static async fetchBy(column: string, value: unknown, ...conditions: readonly Condition[]) {
    return this.queryFetchBy(column, value, ...conditions).fetch();
  }
  /**
   * Follows the order of `ids`, repeats duplicates and leaves out what is missing: `[7, 3, 7, 9]`
   * without a record 9 gives 7, 3, 7. Ids are turned into text because the map's keys are the
   * records' text ids.
   */
  static async fetchInOrder(ids: readonly Id[]): Promise<readonly BaseModel[]> {
    const records = new Map((await this.fetch(ids)).map((record) => [record.id, record]));
    return ids.flatMap((id) => records.get(String(id)) ?? []);
  }

  static findIfExists(id: Id): Promise<BaseModel | undefined> {
    return this.findBy('id', textOf(id), true);
  }
  static find(id: Id, isQuiet = false): Promise<BaseModel | undefined> {
    return this.findBy('id', textOf(id), isQuiet);
  }
  /**
   * Ids go through the collection's own `find`, other columns through a query. A miss is
   * registered unless `isQuiet` is set; either way the caller gets undefined.
   */
  static async findBy(column: string, value: unknown, isQuiet = false): Promise<BaseModel | undefined> {
    const found = column === 'id' ? await findById(this, textOf(value as Id)) : await findOnly(this, column, value);
    if (!found && !isQuiet) this.registerNotFoundBy(column, value);
    return found;
  }

  static findIfExistsAndObserve(id: Id): Stream<BaseModel | undefined> {
    return this.findByAndObserve('id', textOf(id), true);
  }
  static findAndObserve(id: Id): Stream<BaseModel | undefined> {
    return this.findByAndObserve('id', textOf(id), false);
  }
  /** The first record that fits, again with each of its changes; ends when it is deleted. */
  static findByAndObserve(
    column: string,
    value: unknown,
    isQuiet = false,
    ...conditions: readonly Condition[]
  ): Stream<BaseModel | undefined> {
    // Without an id there is nothing to watch: the subscriber hears undefined once, during the
    // call, and the stream does not end. No miss is registered, even when `isQuiet` is false.
    if (column === 'id' && !value) {
      return {
        subscribe(next) {
          next(undefined);
          return () => {};
        },
      };
    }
    return {
      // The query is built on subscribing, so a missing collection throws here and not when the
      // stream is made. Two subscriptions work together: the outer one follows which record comes
      // first, the inner one the changes of that record.
      subscribe: (next, complete) => {
        let unfollow = () => {};
        const stop = this.queryFetchBy(column, value, ...conditions)
          .observe()
          .subscribe(([record]) => {
            // Lets go of the previous record before following the next; otherwise each new result
            // would add a listener and one change would be reported several times. The reset keeps
            // an old stop function from being called again when the new result is empty.
            unfollow();
            unfollow = () => {};
            next(record);
            if (record) {
              unfollow = record.experimentalSubscribe((isDeleted) => (isDeleted ? complete?.() : next(record)));
            } else if (!isQuiet) {
              this.registerNotFoundBy(column, value);
            }
          }, complete);
        // Both have to stop: ending the query alone would leave the listener on the current
        // record.
        return () => {
          unfollow();
          stop();
        };
      },
    };
  }

  /**
   * Quiet on purpose of `true`: an id without a record is passed over and not registered as
   * missing.
   */
  static async delete(id: Id): Promise<void> {
    await (await this.find(id, true))?.delete();
  }
  static toJSON() {
    return { class: this.name };
  }
  static override toString(): string {
    return `[class: ${this.name}]`;
  }

  /** An id fills only an empty one. */
  applyDirty({ id, ...changes }: Readonly<Record<string, unknown>>): void {
    // The changes land on the object itself, not in `_raw`. The id is split off first so that it
    // cannot replace the `id` field: `{ id: 5, title: 'x' }` sets `title`, and `_raw.id` becomes
    // `5` if it was empty.
    Object.assign(this, changes);
    if (id !== undefined && !this._raw.id) this._raw.id = String(id);
  }
  /**
   * Runs the record's own `update` inside a write of its database; `delete` does the same with
   * `destroyPermanently`.
   */
  applyChanges(updater: Updater): Promise<void> {
    return writeWith(this, () => this.update(updater));
  }
  delete(): Promise<void> {
    return writeWith(this, () => this.destroyPermanently());
  }
  /**
   * Gives class and id, enough to recognise a record in a log; `rawJson` adds the stored columns.
   */
  toJSON(): Readonly<Record<string, unknown>> {
    return { $$instanceof: this.constructor.name, id: this._raw.id };
  }
  /**
   * The columns are spread last, so one named `$$instanceof` would replace the class name.
   */
  rawJson(): Readonly<Record<string, unknown>> {
    return { $$instanceof: this.constructor.name, ...this._raw };
  }
  override toString(): string {
    return JSON.stringify(this.toJSON());
  }
}
