/** What is at an address; `size` in bytes, of a file alone and only where the device tells. */
export interface FileFacts {
  readonly exists: boolean;
  readonly isFolder: boolean;
  readonly size?: number;
}

/**
 * The app's own files. Addresses are URIs: what a name holds beyond letters and digits is percent-encoded, also in the
 * names that `list` gives.
 */
export interface Files {
  /** Kept until the app is removed; ends in "/". Undefined where the device has none. */
  readonly documentsUrl: string | undefined;
  /** May be emptied by the device. */
  readonly cacheUrl: string | undefined;
  /** With all folders above it; one that is there already is no failure. */
  makeFolder(address: string): Promise<void>;
  read(address: string): Promise<FileFacts>;
  /** The names in a folder; rejects when there is none. */
  list(address: string): Promise<readonly string[]>;
  /** Takes the place of what is there. */
  move(from: string, to: string): Promise<void>;
  readText(address: string): Promise<string>;
  /** A part of a file: fewer bytes where it ends earlier. */
  readBytes(address: string, from: number, length: number): Promise<Uint8Array>;
  /** Rejects with a `NoRoomError` when the device is full. */
  writeText(address: string, text: string): Promise<void>;
  /** A file, or a folder with all that is in it; nothing there is no failure. */
  remove(address: string): Promise<void>;
  /** Undefined where the device can't tell. */
  freeBytes(): Promise<number | undefined>;
}
