/*
 * Draws an arrow head from one of four fixed sets of points and scales it through the view box;
 * `Chevron.Up` and its siblings are the same component with the side settled.
 */
import Svg, { Polyline } from 'react-native-svg';

/**
 * `Down` is spelled unlike the others, in key and value, and POINTS is keyed by that very
 * spelling.
 */
export const IChevronSide = { UP: 'UP', RIGHT: 'RIGHT', Down: 'Down', LEFT: 'LEFT' } as const;
export type IChevronSide = (typeof IChevronSide)[keyof typeof IChevronSide];

interface Props {
  readonly side?: IChevronSide;
  /** Along its open side; the depth follows. */
  readonly width?: number;
  /** As large as its place, unless `width` says how large. */
  readonly small?: boolean;
  readonly color?: string;
  readonly strokeWidth?: number;
}

const LENGTH = 24;
const DEPTH = 14;

/**
 * The points keep at least 1 unit from the edges, so round ends fit up to a stroke of 2.
 */
const POINTS: Readonly<Record<IChevronSide, string>> = {
  LEFT: '12.867,1 1.133,12 12.867,23',
  RIGHT: '1.133,1 12.867,12 1.133,23',
  UP: '23,12.867 12,1.133 1,12.867',
  Down: '23,1.133 12,12.867 1,1.133',
};

/** An open arrow head, as small as a word of text. */
export function Chevron({ side = 'Down', width, small = false, color = '#757B80', strokeWidth = 1.5 }: Props) {
  const isUpright = side === 'LEFT' || side === 'RIGHT';
  const length = width ?? LENGTH;
  // A width of 10 gives a depth of 5.83; for LEFT and RIGHT the 10 becomes the height.
  const depth = (length * DEPTH) / LENGTH;
  const size = isUpright ? { width: depth, height: length } : { width: length, height: depth };
  return (
    <Svg
      aria-hidden
      {...(!(small && width === undefined) && size)}
      viewBox={isUpright ? `0 0 ${DEPTH} ${LENGTH}` : `0 0 ${LENGTH} ${DEPTH}`}
    >
      <Polyline
        points={POINTS[side]}
        fill="none"
        stroke={color}
        strokeWidth={strokeWidth}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Svg>
  );
}

type SideProps = Omit<Props, 'side'>;
// `side` follows the spread, so nothing in the props can replace it.
Chevron.Up = (props: SideProps) => <Chevron {...props} side="UP" />;
Chevron.Right = (props: SideProps) => <Chevron {...props} side="RIGHT" />;
Chevron.Down = (props: SideProps) => <Chevron {...props} side="Down" />;
Chevron.Left = (props: SideProps) => <Chevron {...props} side="LEFT" />;
