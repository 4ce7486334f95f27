export interface PageArguments {
  readonly first?: number | null;
  readonly after?: string | null;
}

/** One page of a list; a cursor is the place after which the next page begins. */
export function connection<T, Node>(list: readonly T[], { first, after }: PageArguments, toNode: (item: T) => Node) {
  const start = after ? Number(after) : 0;
  const end = Math.min(list.length, start + (first ?? 25));
  const nodes = list.slice(start, end).map(toNode);
  return {
    nodes,
    edges: nodes.map((node, index) => ({ node, cursor: String(start + index + 1) })),
    pageInfo: { hasNextPage: end < list.length, endCursor: nodes.length > 0 ? String(end) : null },
    totalCount: list.length,
  };
}
