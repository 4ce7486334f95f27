const PREVIEW_LENGTH = 130;

/** The beginning of a text, never ending in half a character. */
export const previewOf = (text: string): string =>
  `${text.slice(0, PREVIEW_LENGTH).replace(/[\ud800-\udbff]$/, '')}...`;
