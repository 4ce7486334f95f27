/** The device is full. */
export class NoRoomError extends Error {
  override readonly name = 'NoRoomError';
}

/** Each side has words of its own for a full device. */
export function toFileError(error: unknown): unknown {
  const { name, message } = error instanceof Error ? error : new Error(String(error));
  return name === 'QuotaExceededError' || /ENOSPC|no space left/i.test(message) ? new NoRoomError(message) : error;
}
