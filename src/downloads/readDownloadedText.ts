// not built yet: there are no files on the device; every one counts as empty.
/** The text of a file that a download left on the device. */
export const readDownloadedText = (_path: string): Promise<string> => Promise.resolve('');
