/** The first characters of a text. An emoji that lies across the end is left out: half of it would be a broken sign. */
export const cutText = (text: string, length: number): string => text.slice(0, length).replace(/[\ud800-\udbff]$/, '');
