/** Keys for a list that may hold an id twice. They don't change when another row comes or goes. */
export function repeatSafeKeyExtractor(ids: readonly unknown[]): (item: unknown, index: number) => string {
  const seen = new Map<string, number>();
  const keys = ids.map((id) => {
    const text = String(id);
    const earlier = seen.get(text) ?? 0;
    seen.set(text, earlier + 1);
    return earlier === 0 ? text : `${text}-${earlier}`;
  });
  return (item, index) => (String(ids[index]) === String(item) ? (keys[index] ?? String(item)) : String(item));
}
