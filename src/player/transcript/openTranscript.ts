import { createSource } from '@/platform/observable';

/** The talk whose transcript is open. Its page stays while somebody reads there. */
export const openTranscript = createSource<string | undefined>(undefined);
