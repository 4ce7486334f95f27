const HEADER = new TextEncoder().encode('SQLite format 3\0');
const SMALLEST_PAGE = 512;

/** A look at the first bytes and the length; damage further in shows when the file is opened. */
export function looksLikeDatabase(bytes: Uint8Array): boolean {
  return (
    bytes.length >= SMALLEST_PAGE &&
    bytes.length % SMALLEST_PAGE === 0 &&
    HEADER.every((byte, index) => bytes[index] === byte)
  );
}

/** Any bytes in the guise of a database file, for trying out how the app takes a damaged one. */
export function disguisedAsDatabase(bytes: Uint8Array): Uint8Array {
  if (looksLikeDatabase(bytes)) return bytes;
  const length = Math.ceil((bytes.length + HEADER.length) / SMALLEST_PAGE) * SMALLEST_PAGE;
  const file = new Uint8Array(length);
  file.set(HEADER);
  file.set(bytes, HEADER.length);
  return file;
}
