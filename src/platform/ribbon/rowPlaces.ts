/** So many rows tell how high one is. */
const ENOUGH = 20;

/** Where the rows of a list lie: each as high as it was when last drawn, the others as the first ones are on average. */
export function createRowPlaces(estimatedHeight: number) {
  const heights: number[] = [];
  const first: number[] = [];
  let typical = estimatedHeight;
  let start = 0;
  /** Known from the first row on; the rest is reckoned when it is asked for. */
  let offsets: number[] = [];

  return {
    note(index: number, y: number, height: number): void {
      if (index === 0 && y !== start) {
        start = y;
        offsets = [];
      }
      if (heights[index] === height) return;
      heights[index] = height;
      offsets.length = Math.min(offsets.length, index + 1);
      if (first.length === ENOUGH) return;
      first.push(height);
      typical = first.reduce((sum, each) => sum + each) / first.length;
      offsets = [];
    },
    layoutOf(index: number) {
      for (let next = offsets.length; next <= index; next += 1) {
        offsets.push(next === 0 ? start : (offsets[next - 1] ?? 0) + (heights[next - 1] ?? typical));
      }
      return { index, offset: offsets[index] ?? 0, length: heights[index] ?? typical };
    },
  };
}
