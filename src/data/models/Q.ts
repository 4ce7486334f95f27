// Does nothing in this app: see BaseModel.ts.
/** Describes queries as plain records, in the words of the object database of an earlier release. */

export interface Condition {
  readonly type: string;
  /**
   * Lets each builder add parts of its own, such as `left` or `conditions`, while `type` tells
   * them apart.
   */
  readonly [part: string]: unknown;
}

/**
 * Called once for each operator name below; the function it returns wraps a value, so `Q.gt(5)`
 * gives `{ type: 'gt', value: 5 }`.
 */
const comparison = (type: string) => (value: unknown) => ({ type, value });

export const Q = {
  // A plain value and an operator record both land at `comparison.right.value`: `Q.where('id',
  // Q.oneOf(['1']))` holds `{ type: 'oneOf', values: ['1'] }` there. A reader has to tell the two
  // apart by itself.
  where: (column: string, value: unknown) => ({ type: 'where', left: column, comparison: { right: { value } } }),
  and: (...conditions: readonly Condition[]) => ({ type: 'and', conditions }),
  or: (...conditions: readonly Condition[]) => ({ type: 'or', conditions }),
  on: (table: string, column: string, value: unknown) => ({ type: 'on', table, col: column, value }),
  // Without an order the key is still there, holding undefined.
  sortBy: (field: string, order?: 'asc' | 'desc') => ({ type: 'sortBy', field, order }),
  take: (count: number) => ({ type: 'take', count }),
  skip: (count: number) => ({ type: 'skip', count }),
  oneOf: (values: readonly unknown[]) => ({ type: 'oneOf', values }),
  notIn: (values: readonly unknown[]) => ({ type: 'notIn', values }),
  eq: comparison('eq'),
  notEq: comparison('notEq'),
  gt: comparison('gt'),
  gte: comparison('gte'),
  lt: comparison('lt'),
  lte: comparison('lte'),
  like: comparison('like'),
  notLike: comparison('notLike'),
  unsafeSqlExpr: (sql: string) => ({ type: 'unsafeSql', sql }),
  unsafeSqlQuery: (sql: string, args?: readonly unknown[]) => ({ type: 'unsafeSqlQuery', sql, args }),
  sanitizeLikeString: (text: string) => text,
} as const;
