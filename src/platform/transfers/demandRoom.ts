/** Fails, in words that a worker can hand over, before a byte is written that would not find its end. */
export function demandRoom(bytes: number, room = Number.POSITIVE_INFINITY): void {
  if (bytes > room) throw new Error(`No space left for ${bytes} bytes: ${room} are free`);
}
