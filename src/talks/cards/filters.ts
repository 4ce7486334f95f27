/** The lists of the library. A card tells its menu which of them it stands in. */
export const FILTERS_ENUM = {
  KEEP_WATCHING: 'keepWatching',
  KEEP_LISTENING: 'keepListening',
  SAVED_LIST: 'savedList',
  DOWNLOADS: 'downloads',
} as const;

export type ListName = (typeof FILTERS_ENUM)[keyof typeof FILTERS_ENUM];
