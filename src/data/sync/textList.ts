/** The entries of a list in their order; a plain array is one. */
export interface Entries<T = unknown> extends Iterable<T> {
  readonly length: number;
}

/**
 * A long list that stays the text in which it came, and is parsed piece by piece whenever somebody goes through it. A
 * hundred thousand rows in memory would stop the interface each time the engine makes room.
 */
export class TextList implements Entries {
  readonly #pieces: string[] = [];
  length = 0;

  /** Takes a JSON list of the next entries. Throws what the engine's parser throws. */
  add(piece: string): void {
    this.length += (JSON.parse(piece) as unknown[]).length;
    this.#pieces.push(piece);
  }

  *[Symbol.iterator](): Generator<unknown> {
    for (const piece of this.#pieces) yield* JSON.parse(piece) as unknown[];
  }
}

export const isList = (value: unknown): value is Entries => Array.isArray(value) || value instanceof TextList;

/** Goes through the sound entries of several lists, one list after the other, and counts the broken ones on the way. */
export class SoundEntries<T> implements Entries<T> {
  readonly #lists: readonly Entries[];
  readonly #isSound: (entry: unknown) => entry is T;
  brokenCount = 0;

  constructor(lists: readonly Entries[], isSound: (entry: unknown) => entry is T) {
    this.#lists = lists;
    this.#isSound = isSound;
  }

  /** With the broken ones. */
  get length(): number {
    return this.#lists.reduce((sum, { length }) => sum + length, 0);
  }

  *[Symbol.iterator](): Generator<T> {
    this.brokenCount = 0;
    for (const list of this.#lists) {
      for (const entry of list) {
        if (this.#isSound(entry)) yield entry;
        else this.brokenCount++;
      }
    }
  }
}
