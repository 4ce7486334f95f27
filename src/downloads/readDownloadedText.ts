import { files } from '@/platform/files';

/** The text of a file that a download left on the device; rejects when there is none. */
export const readDownloadedText = (path: string): Promise<string> => files.readText(path);
