import { decode } from 'html-entities';

/** Content from the catalogue carries HTML references. Lists are decoded element by element, anything else is kept. */
export function decodeHtmlEntities<T>(value: T): T {
  if (typeof value === 'string') return (value.includes('&') ? decode(value) : value) as T;
  if (Array.isArray(value)) return value.map(decodeHtmlEntities) as T;
  return value;
}
