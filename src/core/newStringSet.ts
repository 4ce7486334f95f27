/** The distinct texts of both lists; each keeps the place where it came first. */
export function newStringSet(first: readonly unknown[] = [], second: readonly unknown[] = []): string[] {
  return [...new Set([...first, ...second].map(String))];
}
