/** A text without a blank, such as an address, parts after this sign where the line is too short for it. */
export const breakableAfter = (sign: string, text: string): string => text.replaceAll(sign, `${sign}\u200b`);
