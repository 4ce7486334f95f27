import { random } from '@/platform/random';
import type { IntegerArray, Random } from '@/platform/random/types';

const MAX_BYTES = 65_536;

interface Scope {
  crypto?: Partial<Pick<Crypto, 'getRandomValues' | 'randomUUID'>>;
}

/**
 * Gives libraries the standard random functions where the engine lacks them. As a last resort the numbers are only
 * pseudo-random, enough for ids and experiments; secrets come from `platform/random`, which knows no such resort.
 */
export function installRandomSource(scope: Scope, source: Random): void {
  if (typeof scope.crypto?.getRandomValues === 'function') return;
  try {
    source.fill(new Uint8Array(1)); // a source that is there in name only shows now
    const getRandomValues = (array: IntegerArray) => source.fill(array);
    const added: Scope['crypto'] = { getRandomValues: getRandomValues as Crypto['getRandomValues'] };
    if (!scope.crypto?.randomUUID) added.randomUUID = () => source.uuid() as ReturnType<Crypto['randomUUID']>;
    extendCrypto(scope, added);
  } catch {
    extendCrypto(scope, { getRandomValues: pseudoRandomValues as Crypto['getRandomValues'] });
  }
}

function extendCrypto(scope: Scope, added: NonNullable<Scope['crypto']>): void {
  if (!scope.crypto) Object.defineProperty(scope, 'crypto', { value: {}, configurable: true, writable: true });
  for (const [name, value] of Object.entries(added)) {
    Object.defineProperty(scope.crypto, name, { value, configurable: true, writable: true });
  }
}

function pseudoRandomValues<T>(array: T): T {
  const isInteger = ArrayBuffer.isView(array) && !/DataView|Float/.test(Object.prototype.toString.call(array));
  if (!isInteger) throw new TypeError('Expected a TypedArray');
  if (array.byteLength > MAX_BYTES) throw new Error('QuotaExceededError');
  const bytes = new Uint8Array(array.buffer, array.byteOffset, array.byteLength);
  for (let i = 0; i < bytes.length; i++) bytes[i] = Math.floor(Math.random() * 256);
  return array;
}

installRandomSource(globalThis, random);
