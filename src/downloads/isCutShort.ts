import { files } from '@/platform/files';

const HEAD_BYTES = 16;
const MOST_BOXES = 16; // both lie among the first ones

/**
 * Whether an MP4 file lacks its end: it consists of boxes that tell their length, and can't be played without its index
 * ("moov") and its pictures ("mdat"). False for what is no such file.
 */
export async function isCutShort(file: string, size: number): Promise<boolean> {
  const missing = new Set(['moov', 'mdat']);
  let at = 0;
  for (let boxes = 0; boxes < MOST_BOXES && at < size; boxes++) {
    const { type, length } = readHead(await files.readBytes(file, at, HEAD_BYTES));
    if (boxes === 0 && type !== 'ftyp') return false;
    const end = length === 0 ? size : at + length;
    if (missing.delete(type) && (end > size || missing.size === 0)) return end > size;
    at = end;
  }
  return at >= size;
}

/** A length of 0 is for the last box, which ends with the file. */
function readHead(bytes: Uint8Array): { readonly type: string; readonly length: number } {
  if (bytes.length < 8) return { type: '', length: 0 };
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length);
  const type = String.fromCharCode(...bytes.subarray(4, 8));
  const length = view.getUint32(0);
  // Of a long box the length follows its name.
  return { type, length: length === 1 && bytes.length === HEAD_BYTES ? Number(view.getBigUint64(8)) : length };
}
