/** Seen from the middle: a part of the whole way round, clockwise from the top. */
export function placeOf(part: number, radius: number): { readonly x: number; readonly y: number } {
  const angle = 2 * Math.PI * part;
  return { x: radius * Math.sin(angle), y: -radius * Math.cos(angle) };
}

/** A closed ring would begin where it ends, and an arc of no length is not drawn. */
const WHOLE = 0.99999;

/** A slice of a ring around the middle, from one part of the whole to another; clockwise from the top. */
export function slicePath(from: number, to: number, outer: number, inner: number): string {
  const end = Math.min(to, from + WHOLE);
  const at = (part: number, radius: number) => {
    const { x, y } = placeOf(part, radius);
    return `${x.toFixed(3)} ${y.toFixed(3)}`;
  };
  const isLarge = end - from > 0.5 ? 1 : 0;
  const outside = `M${at(from, outer)}A${outer} ${outer} 0 ${isLarge} 1 ${at(end, outer)}`;
  return `${outside}L${at(end, inner)}A${inner} ${inner} 0 ${isLarge} 0 ${at(from, inner)}Z`;
}
