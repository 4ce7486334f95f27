/**
 * - `inUse`: a page of this browser that was left still holds the files
 * - `corrupt`: the file is damaged or no database
 * - `full`: the device has no room left
 * - `device`: the device did not read or write; a browser also says so when it has no room left
 * - `failed`: anything else, such as a wrong statement or a broken constraint
 */
export type SqliteErrorReason = 'inUse' | 'corrupt' | 'full' | 'device' | 'failed';

/** What every failed call of the facility rejects with. */
export class SqliteError extends Error {
  override readonly name = 'SqliteError';

  constructor(
    readonly reason: SqliteErrorReason,
    message: string,
  ) {
    super(message);
  }
}
