export interface TransferOrder {
  readonly url: string;
  /** The address of the file that is written; its folder exists, and what was in it is gone. */
  readonly file: string;
  /**
   * The `ETag` that a question for the file's head has brought. Only with it a broken transfer goes on where it ended;
   * without it, it begins anew.
   */
  readonly etag?: string;
  /** Bytes on the device, and bytes in all: 0 as long as nobody has told. */
  readonly onProgress?: (written: number, expected: number) => void;
}

export interface Transfer {
  /**
   * Any answer counts as an end, though of one with an error status nothing is kept; undefined after `cancel`. Rejects
   * when the connection breaks, the device refuses (with a `NoRoomError` when it is full) or no byte has come for a
   * minute. Always ends.
   */
  readonly ended: Promise<{ readonly status: number } | undefined>;
  cancel(): void;
}

/** Loads files to the device, also while the app is in the background. */
export interface Transfers {
  start(order: TransferOrder): Transfer;
}
