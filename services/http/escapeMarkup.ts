/** Text that is safe between tags and inside quoted attributes. */
export const escapeMarkup = (value: string): string =>
  value.replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);
