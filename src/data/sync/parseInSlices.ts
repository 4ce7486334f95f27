import { yieldToUI } from './batches';

const SMALL = 1 << 18; // parsed in a millisecond or two
const PIECE = 1 << 16;
const TURN_MS = 8; // half a frame
/** Members of the change set, its tables and their lists are read one by one; what lies in a list comes in pieces. */
const LEVELS = 3;

const QUOTE = 34;
const BACKSLASH = 92;

/**
 * `JSON.parse` for a text of many megabytes, which would hold up the interface for as long as it takes. Reads the outer
 * levels by itself and hands the rows to the engine's parser piece by piece, with pauses. Throws what that one throws.
 */
export async function parseInSlices(text: string): Promise<unknown> {
  if (text.length <= SMALL) return JSON.parse(text);
  let at = 0;
  let turnEnd = Date.now() + TURN_MS;

  const fail = () => new SyntaxError(`Unexpected ${text[at] ?? 'end'} in JSON at position ${at}`);

  function skipSpace(): void {
    while (' \n\r\t'.includes(text[at] ?? '-')) at++;
  }

  /** Takes the character if it comes next. */
  function take(character: string): boolean {
    skipSpace();
    if (text[at] !== character) return false;
    at++;
    return true;
  }

  function expect(character: string): void {
    if (!take(character)) throw fail();
  }

  function skipString(): void {
    for (;;) {
      at = text.indexOf('"', at + 1);
      if (at < 0) throw new SyntaxError('Unterminated string in JSON');
      let escapes = 0;
      while (text.charCodeAt(at - 1 - escapes) === BACKSLASH) escapes++;
      if (escapes % 2 === 0) break;
    }
    at++;
  }

  /** Moves behind the value that comes next, whose inside nobody has checked yet. */
  function skipValue(): void {
    skipSpace();
    const start = at;
    for (let depth = 0; at < text.length; ) {
      const character = text.charCodeAt(at);
      if (character === QUOTE) {
        skipString();
        if (depth === 0) return;
        continue;
      }
      const isEnd = character === 93 || character === 125; // ] }
      if (depth === 0 && (isEnd || character === 44)) break; // ,
      if (character === 91 || character === 123) depth++; // [ {
      at++;
      if (isEnd && --depth === 0) return;
    }
    if (at === start || at >= text.length) throw fail();
  }

  async function pause(): Promise<void> {
    if (Date.now() < turnEnd) return;
    await yieldToUI();
    turnEnd = Date.now() + TURN_MS;
  }

  async function readList(): Promise<unknown[]> {
    const items: unknown[] = [];
    if (take(']')) return items;
    for (let isOver = false; !isOver; ) {
      const start = at;
      do {
        skipValue();
        isOver = !take(',');
      } while (!isOver && at - start < PIECE);
      if (isOver) expect(']');
      items.push(...JSON.parse(`[${text.slice(start, at - 1)}]`));
      await pause();
    }
    return items;
  }

  async function readObject(levels: number): Promise<Record<string, unknown>> {
    const members: [string, unknown][] = [];
    if (take('}')) return {};
    do {
      skipSpace();
      const start = at;
      if (text[at] !== '"') throw fail();
      skipString();
      const name = JSON.parse(text.slice(start, at)) as string;
      expect(':');
      members.push([name, await readValue(levels)]);
    } while (take(','));
    expect('}');
    return Object.fromEntries(members);
  }

  async function readValue(levels: number): Promise<unknown> {
    if (levels > 0 && take('{')) return readObject(levels - 1);
    if (take('[')) return readList();
    const start = at;
    skipValue();
    return JSON.parse(text.slice(start, at));
  }

  const value = await readValue(LEVELS);
  skipSpace();
  if (at < text.length) throw fail();
  return value;
}
