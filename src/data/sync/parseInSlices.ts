import { createBreaks } from '@/platform/breaks';
import { yieldToUI } from './batches';
import { TextList } from './textList';

const SMALL = 1 << 18; // parsed in a millisecond or two
const PIECE = 1 << 16;
const WINDOW = 1 << 19;
/** Members of the change set, its tables and their lists are read one by one; what lies in a list comes in pieces. */
const LEVELS = 3;

const QUOTE = 34;
const BACKSLASH = 92;
const COMMA = 44;
const OPENING = new Set([91, 123]); // [ {
const CLOSING = new Set([93, 125]); // ] }

/** Thrown where the text at hand ends too early. */
const OUT_OF_TEXT = new SyntaxError('Unexpected end of JSON input');

/**
 * `JSON.parse` for a text of many megabytes, which would hold up the interface for as long as it takes. Reads the outer
 * levels by itself and hands the rows to the engine's parser piece by piece, with pauses; their lists are a `TextList`.
 * The text comes in parts and is never put together. Throws what the engine's parser throws.
 */
export async function parseInSlices(parts: readonly string[]): Promise<unknown> {
  if (parts.reduce((length, part) => length + part.length, 0) <= SMALL) return JSON.parse(parts.join(''));
  let text = ''; // what is at hand of it
  let at = 0;
  let nextPart = 0;
  const takeBreak = createBreaks();

  const fail = () => new SyntaxError(`Unexpected ${text[at]} in JSON`);

  /** Repeats a step that ran out of text with at least twice as much. */
  function withEnoughText<T>(step: () => T): T {
    for (;;) {
      const start = at;
      try {
        return step();
      } catch (error) {
        if (error !== OUT_OF_TEXT || nextPart >= parts.length) throw error;
        text = text.slice(start);
        at = 0;
        const wanted = Math.max(WINDOW, text.length * 2);
        while (text.length < wanted && nextPart < parts.length) text += parts[nextPart++];
      }
    }
  }

  function nextIs(character: string): boolean {
    while (' \n\r\t'.includes(text[at] ?? '-')) at++;
    if (at >= text.length) throw OUT_OF_TEXT;
    return text[at] === character;
  }

  /** Moves behind the character if it comes next. */
  function skip(character: string): boolean {
    if (!nextIs(character)) return false;
    at++;
    return true;
  }

  function skipString(): void {
    for (;;) {
      at = text.indexOf('"', at + 1);
      if (at < 0) throw OUT_OF_TEXT;
      let escapes = 0;
      while (text.charCodeAt(at - 1 - escapes) === BACKSLASH) escapes++;
      if (escapes % 2 === 0) break;
    }
    at++;
  }

  /** Moves behind the value that comes next, whose inside nobody has checked yet. */
  function skipValue(): void {
    if (nextIs(',')) throw fail();
    for (let depth = 0; at < text.length; ) {
      const character = text.charCodeAt(at);
      if (character === QUOTE) {
        skipString();
        if (depth === 0) return;
        continue;
      }
      const isEnd = CLOSING.has(character);
      if (depth === 0 && (isEnd || character === COMMA)) return;
      if (OPENING.has(character)) depth++;
      at++;
      if (isEnd && --depth === 0) return;
    }
    throw OUT_OF_TEXT;
  }

  const take = (character: string) => withEnoughText(() => skip(character));

  function expect(character: string): void {
    if (!take(character)) throw fail();
  }

  const parseNext = () =>
    withEnoughText(() => {
      const start = at;
      skipValue();
      return JSON.parse(text.slice(start, at)) as unknown;
    });

  /** Adds the next entries to a list; false with its last ones. */
  const readPiece = (list: TextList) =>
    withEnoughText(() => {
      const start = at;
      for (;;) {
        skipValue();
        const end = at;
        const isLast = !skip(',');
        if (isLast && !skip(']')) throw fail();
        if (isLast || at - start > PIECE) {
          list.add(`[${text.slice(start, end)}]`);
          return !isLast;
        }
      }
    });

  async function readList(): Promise<TextList> {
    const list = new TextList();
    if (take(']')) return list;
    while (readPiece(list)) await takeBreak();
    return list;
  }

  async function readObject(levels: number): Promise<Record<string, unknown>> {
    if (take('}')) return {};
    const members: [string, unknown][] = [];
    do {
      const name = parseNext();
      if (typeof name !== 'string') throw fail();
      expect(':');
      members.push([name, await readValue(levels)]);
    } while (take(','));
    expect('}');
    return Object.fromEntries(members);
  }

  async function readValue(levels: number): Promise<unknown> {
    if (levels > 0 && take('{')) return readObject(levels - 1);
    return take('[') ? readList() : parseNext();
  }

  const value = await readValue(LEVELS);
  if ([text.slice(at), ...parts.slice(nextPart)].some((rest) => rest.trim()))
    throw new SyntaxError('More than one value');
  await yieldToUI(); // who waits for all this has much to do with it
  return value;
}
