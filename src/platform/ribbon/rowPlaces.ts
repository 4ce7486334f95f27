/** So many rows tell how high one is. */
const ENOUGH = 20;

/**
 * Where the rows of a list lie: each as high as it was when last drawn, the others as the first ones are on average. A row
 * that others push down takes its height along.
 */
export function createRowPlaces<Row>(estimatedHeight: number, keyOf: (row: Row, index: number) => string) {
  const heightOf = new Map<string, number>();
  const first: number[] = [];
  let typical = estimatedHeight;
  let start = 0;
  let rows: ArrayLike<Row> | null | undefined;
  let heights: (number | undefined)[] = [];
  /** Known from the first row on; the rest is reckoned when it is asked for. */
  let offsets: number[] = [];

  return {
    note(key: string, index: number, y: number, height: number): void {
      if (index === 0 && y !== start) {
        start = y;
        offsets = [];
      }
      if (heightOf.get(key) === height) return;
      heightOf.set(key, height);
      heights[index] = height;
      offsets.length = Math.min(offsets.length, index + 1);
      if (first.length === ENOUGH) return;
      first.push(height);
      typical = first.reduce((sum, each) => sum + each) / first.length;
      offsets = [];
    },
    layoutOf(data: ArrayLike<Row> | null | undefined, index: number) {
      if (data !== rows) {
        rows = data;
        heights = Array.from(data ?? [], (row, at) => heightOf.get(keyOf(row, at)));
        offsets = [];
      }
      for (let next = offsets.length; next <= index; next += 1) {
        offsets.push(next === 0 ? start : (offsets[next - 1] ?? 0) + (heights[next - 1] ?? typical));
      }
      return { index, offset: offsets[index] ?? 0, length: heights[index] ?? typical };
    },
  };
}
