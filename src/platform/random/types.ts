export type IntegerArray =
  | Int8Array<ArrayBuffer>
  | Uint8Array<ArrayBuffer>
  | Uint8ClampedArray<ArrayBuffer>
  | Int16Array<ArrayBuffer>
  | Uint16Array<ArrayBuffer>
  | Int32Array<ArrayBuffer>
  | Uint32Array<ArrayBuffer>;

/** The device's cryptographic random source. Throws where there is none: a secret is drawn from here or not at all. */
export interface Random {
  /** Fills the array, at most 65,536 bytes, and returns it. */
  fill<T extends IntegerArray>(array: T): T;
  /** A random version-4 UUID. */
  uuid(): string;
}
