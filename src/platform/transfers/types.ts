export interface TransferOrder {
  readonly url: string;
  /** The address of the file that is written; its folder exists. What was in it is gone, unless it `goesOn`. */
  readonly file: string;
  /**
   * The `ETag` that a question for the file's head has brought. Only with it a broken transfer goes on where it ended;
   * without it, it begins anew.
   */
  readonly etag?: string;
  /** The file holds the beginning of what `etag` names, from an earlier transfer: only the rest is loaded. */
  readonly goesOn?: boolean;
  /** Bytes in all, where the same question has told: a shorter answer is a failure. */
  readonly length?: number;
  /** Films and pictures: an answer that is text, a portal's page or a service's apology, is a failure. */
  readonly isMedia?: boolean;
  /** Bytes on the device, and bytes in all: 0 as long as nobody has told. */
  readonly onProgress?: (written: number, expected: number) => void;
}

export interface Transfer {
  /**
   * Any answer counts as an end, though of one with an error status nothing is kept; undefined after `cancel`. Rejects
   * when the connection breaks, the device refuses (with a `NoRoomError` when it is full) or no byte has come for a
   * minute. Always ends. What had come until a break or a cancel stays in the file.
   */
  readonly ended: Promise<{ readonly status: number } | undefined>;
  cancel(): void;
}

/** Loads files to the device, also while the app is in the background. */
export interface Transfers {
  start(order: TransferOrder): Transfer;
}
