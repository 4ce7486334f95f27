export interface TransferOrder {
  readonly url: string;
  /** The address of the file that is written; its folder exists. */
  readonly file: string;
  /**
   * Names, as the service's `ETag`, what the file holds the beginning of: only the rest is loaded, if the service still
   * has the same. Without it, what was in the file is gone.
   */
  readonly etag?: string;
  /** Free bytes on the device, where it tells: what needs more is refused before anything is written. */
  readonly room?: number;
  /** Films and pictures: an answer that is text, a portal's page or a service's apology, is a failure. */
  readonly isMedia?: boolean;
  /**
   * From here on the file holds nothing but what this `ETag` names, if anything does. Only with this function a broken
   * transfer goes on where it ended; without it, it begins anew. And only with it a busy service is asked again, as
   * often as a broken line, before its answer counts.
   */
  readonly onBegin?: (etag: string | undefined) => void;
  /** Bytes on the device, and bytes in all: 0 as long as nobody has told. */
  readonly onProgress?: (written: number, expected: number) => void;
}

export interface Transfer {
  /**
   * Any answer counts as an end, though of one with an error status nothing is kept; undefined after `cancel`. Rejects
   * when the device refuses (with a `NoRoomError` when it is full), or when the connection breaks or brings nothing for a
   * minute, and some more tries bring nothing new. Always ends. What had come until a break or a cancel stays in the file.
   */
  readonly ended: Promise<{ readonly status: number } | undefined>;
  cancel(): void;
}

/** Loads files to the device, also while the app is in the background. */
export interface Transfers {
  start(order: TransferOrder): Transfer;
}
