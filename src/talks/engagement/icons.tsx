/** What stands on the buttons that like, save, share and download. */
import type { ColorValue } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { colors } from '@/ui/colors';
import { ICON_HEIGHT_BIG_SCALED, ICON_SIZE, ICON_WIDTH_BIG } from '@/ui/metrics';

/**
 * Both are optional because each icon brings its own defaults; the trash icon, for one, takes its
 * size and colour from the shared metrics and colours.
 */
export interface EngagementIconProps {
  /** Width and height alike. */
  readonly size?: number;
  readonly color?: ColorValue;
}

interface LinesProps {
  readonly viewBox: string;
  /**
   * Counted in units of the viewBox, so a line thickens with its icon: 1.75 in a box of 26 is
   * drawn 3.5 wide at a size of 52.
   */
  readonly strokeWidth: number;
  /**
   * Left out, the shape stays an outline, since Lines falls back to 'none'.
   */
  readonly fill?: ColorValue;
  readonly width: number;
  readonly height: number;
  readonly color: ColorValue;
  readonly path: string;
}

/**
 * The drawing is hidden from screen readers, so the button around it has to carry the label.
 */
function Lines({ width, height, color, path, fill = 'none', ...props }: LinesProps) {
  return (
    <Svg aria-hidden width={width} height={height} viewBox={props.viewBox}>
      <Path
        d={path}
        fill={fill}
        stroke={color}
        strokeWidth={props.strokeWidth}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Svg>
  );
}

/**
 * Makes a component out of a drawing. It has to be called at module level, as below: a call during
 * rendering would give a new component type each time, and React would mount the icon afresh.
 */
const lineIcon =
  (viewBox: string, strokeWidth: number, path: string) =>
  ({ size = ICON_WIDTH_BIG, color = '#ffffff' }: EngagementIconProps) => (
    <Lines width={size} height={size} color={color} viewBox={viewBox} strokeWidth={strokeWidth} path={path} />
  );

/** A paper plane. */
export const Share = lineIcon('0 0 16 16', 1.1, 'M14.5 1.5 9.9 14.5 7.2 8.8 1.5 6.1ZM14.5 1.5 7.2 8.8');
/** A list with a plus. */
export const QueueAdd = lineIcon('0 0 20 14', 1.35, 'M1 1.5h13M1 6.5h13M1 11.5h8M15.5 8v5.2M12.9 10.6h5.2');
/** A list with a check mark. */
export const QueueAdded = lineIcon('0 0 26 24', 1.75, 'M1.5 5h17M1.5 11.5h17M1.5 18h9M14.5 18.2l3.3 3.3 6.2-7.2');
/** An arrow into a tray. */
export const Download = lineIcon('0 0 26 26', 1.75, 'M4 16.5v5h18v-5M13 4v12.5M8.2 11.7l4.8 4.8 4.8-4.8');
/** A check mark on a line. */
export const Downloaded = lineIcon('0 0 26 26', 1.75, 'M6 11.5l5 5L20.5 6M4.5 21.5h17');

/**
 * Three circles of radius 1.5, each made of two half arcs. Closing a circle returns to its
 * starting point, so each relative move of 6 counts from the top of the circle before: the centres
 * lie at 6, 12 and 18.
 */
const DOTS =
  'M12 4.5a1.5 1.5 0 1 0 0 3 1.5 1.5 0 1 0 0-3zm0 6a1.5 1.5 0 1 0 0 3 1.5 1.5 0 1 0 0-3zm0 6a1.5 1.5 0 1 0 0 3 1.5 1.5 0 1 0 0-3z';

/**
 * Filled and without a stroke, which is why it doesn't go through Lines.
 */
export function ThreeDots({ size = 24, color = '#222222' }: EngagementIconProps) {
  return (
    <Svg aria-hidden width={size} height={size} viewBox="0 0 24 24">
      <Path d={DOTS} fill={color} />
    </Svg>
  );
}

/**
 * The lid, the can and two upright slots in one path. The slots lie inside the can and show as
 * holes only because the path is filled with the even-odd rule.
 */
const TRASH =
  'M6.3 1.4h3.4l.6 1h2.8c.4 0 .7.3.7.7v1H2.2v-1c0-.4.3-.7.7-.7h2.8zM3.2 5.1h9.6l-.7 8.4c-.1.6-.6 1.1-1.2 1.1H5.1c-.6 0-1.1-.5-1.2-1.1z' +
  'M6 7.1v5.4h1.1V7.1zM8.9 7.1v5.4H10V7.1z';

export function IconTrash({ size = ICON_SIZE, color = colors.white1 }: EngagementIconProps) {
  return (
    <Svg aria-hidden width={size} height={size} viewBox="0 0 16 16">
      <Path d={TRASH} fill={color} fillRule="evenodd" />
    </Svg>
  );
}

/**
 * Width and height are separate here, unlike in the other icons. The square viewBox keeps its
 * proportions when they differ: the heart fits the shorter side and is centred along the other.
 */
interface HeartProps {
  readonly color?: ColorValue;
  readonly isActive?: boolean;
  readonly width?: number;
  readonly height?: number;
}

/**
 * Starts at the lower tip and runs up the left side and down the right, mirrored about x = 13.
 */
const HEART = 'M13 22.3 4.6 13.9a5.2 5.2 0 0 1 7.35-7.35L13 7.6l1.05-1.05a5.2 5.2 0 0 1 7.35 7.35Z';

/**
 * An active heart is filled with the colour of its outline, so switching changes neither its shape
 * nor its size.
 */
export function Heart({
  color = '#ffffff',
  isActive = false,
  width = ICON_WIDTH_BIG,
  height = ICON_HEIGHT_BIG_SCALED,
}: HeartProps) {
  return (
    <Lines
      width={width}
      height={height}
      color={color}
      fill={isActive ? color : 'none'}
      viewBox="0 0 26 26"
      strokeWidth={1.75}
      path={HEART}
    />
  );
}
