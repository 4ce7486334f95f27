import type { BaseModel } from './BaseModel';
import type { Condition } from './Q';

/** What model classes ask of a database of objects. This app has none: its content is read through `data/queries`. */
export interface ModelDatabase {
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
  prepareCreate(builder: Updater): BaseModel;
  /** Brings its cached records up to date. */
  applyChanges(changes: readonly RecordChange[]): void;
  notify(changes: readonly RecordChange[]): void;
}

export interface RecordChange {
  readonly type: 'created' | 'updated' | 'destroyed';
  readonly record: BaseModel;
}

export type Updater = (record: BaseModel) => void;

export interface Stream<T> {
  /** Returns the way to stop. */
  subscribe(next: (value: T) => void, complete?: () => void): () => void;
}
