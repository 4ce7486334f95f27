interface Place {
  readonly y: number;
  readonly height: number;
}

export interface ParagraphPlaces {
  set(index: number, place: Place): void;
}

interface Scroll {
  readonly contentOffset: { readonly y: number };
  readonly contentSize: { readonly height: number };
  readonly layoutMeasurement: { readonly height: number };
}

const EDGE = 24; // a paragraph that begins no further below the upper edge stands at it
const LONGEST_WAY_MS = 1_000; // of a scroll that the list makes by itself

/**
 * Keeps the paragraph that is being said at the list's upper edge. It lets go once a person scrolls the list elsewhere,
 * and takes it up again when they leave that paragraph at the edge, or in view where the list can't scroll so far.
 */
export function createFollowing(scrollTo: (y: number) => void) {
  const paragraphs = new Map<number, Place>();
  let listY = 0;
  let spoken = -1;
  let isFollowing = true;
  /** Where the list was sent to, while it is there or on its way, and until when a scroll may be that way. */
  let aim: number | undefined;
  let arrivesBy = 0;

  const go = () => {
    const place = paragraphs.get(spoken);
    if (!isFollowing || !place || aim === listY + place.y) return;
    aim = listY + place.y;
    arrivesBy = performance.now() + LONGEST_WAY_MS;
    scrollTo(aim);
  };

  const isAtSpoken = (top: number, bottom: number, isAtEnd: boolean) => {
    const place = paragraphs.get(spoken);
    if (!place) return top <= EDGE;
    const start = listY + place.y;
    return top < start + place.height && (top >= start - EDGE || (isAtEnd && start < bottom));
  };

  const paragraphRefs: ParagraphPlaces = {
    set(index: number, place: Place) {
      paragraphs.set(index, place);
      if (index === spoken) go();
    },
  };

  return {
    paragraphRefs,
    /** Another text takes the place of this one. */
    forget() {
      paragraphs.clear();
      spoken = -1;
      aim = undefined;
      isFollowing = true;
    },
    /** The list's place among all that scrolls. */
    takeList({ y }: Place) {
      listY = y;
      go();
    },
    /** -1 before the first one. */
    takeSpoken(index: number) {
      if (index < 0 || index === spoken) return;
      spoken = index;
      go();
    },
    /** Goes there at once, wherever a person has scrolled to. */
    follow(index = spoken) {
      spoken = index;
      aim = undefined;
      isFollowing = true;
      go();
    },
    /** A finger, a wheel or a key: from here on the list is theirs. */
    takeHand() {
      arrivesBy = 0;
    },
    takeScroll({ contentOffset, contentSize, layoutMeasurement }: Scroll) {
      const top = contentOffset.y;
      const lowest = contentSize.height - layoutMeasurement.height;
      const hasArrived = Math.abs(top - Math.min(aim ?? top, lowest)) < 2;
      if (performance.now() < arrivesBy && !hasArrived) return;
      arrivesBy = 0;
      if (!hasArrived) aim = undefined;
      isFollowing = isAtSpoken(top, top + layoutMeasurement.height, top > lowest - 2);
    },
  };
}

export type Following = ReturnType<typeof createFollowing>;
