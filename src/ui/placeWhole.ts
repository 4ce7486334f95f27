interface Places {
  /** The card's upper edge where it stands below what it explains. */
  readonly below: number;
  /** Its lower edge where it stands above. */
  readonly above: number;
}

interface Room {
  readonly top: number;
  readonly bottom: number;
}

export type Side = 'below' | 'above' | 'over';

/**
 * A card with a button must be whole on the screen, or nobody could press it: it stands below what it explains, without
 * room there above, and in a very low window over it.
 */
export function placeWhole({ below, above }: Places, height: number, room: Room): { top: number; side: Side } {
  if (below + height <= room.bottom) return { top: below, side: 'below' };
  if (above - height >= room.top) return { top: above - height, side: 'above' };
  return { top: Math.max(room.top, room.bottom - height), side: 'over' };
}
