import { createSource } from '@/platform/observable';

/** How much of the picture's lower edge the pill takes; 0 while it can't be seen. Subtitles keep clear of it. */
export const pillCover = createSource(0);
