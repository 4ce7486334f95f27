import type { ReactNode } from 'react';
import Svg, { Circle, Path, Polygon, Polyline, Text } from 'react-native-svg';
import { colors } from '@/ui/colors';
import { type IconProps, IconThemed } from '@/ui/icons';
import { ICON_SIZE, ICON_STROKE } from '@/ui/metrics';
import type { AppTheme } from '@/ui/theme';

/** An outline is equally thin at every size. */
const strokeWidthAt = (size: number) => ICON_STROKE / (size / ICON_SIZE);

interface DrawingProps extends IconProps {
  readonly children: ReactNode;
}

/** A drawing in a box of 24 by 24. */
export function PlayerIcon({ size = ICON_SIZE, color = colors.white1, testID, children }: DrawingProps) {
  return (
    <Svg
      aria-hidden
      width={size}
      height={size}
      viewBox="0 0 24 24"
      fill="none"
      stroke={color}
      strokeWidth={strokeWidthAt(size)}
      strokeLinecap="round"
      strokeLinejoin="round"
      testID={testID}
    >
      {children}
    </Svg>
  );
}

export const IconPlayCircle = (props: IconProps) => (
  <PlayerIcon {...props}>
    <Circle cx={12} cy={12} r={10} />
    <Polygon points="10,8 16,12 10,16" fill={props.color ?? colors.white1} />
  </PlayerIcon>
);

export const IconPauseCircle = (props: IconProps) => (
  <PlayerIcon {...props}>
    <Circle cx={12} cy={12} r={10} />
    <Path d="M10 9v6M14 9v6" strokeWidth={1} />
  </PlayerIcon>
);

/** How far the skip buttons go, written into their arrows. */
function Seconds({ x, color = colors.white1 }: Pick<IconProps, 'color'> & { readonly x: number }) {
  return (
    <Text
      x={x}
      y={15}
      textAnchor="middle"
      stroke="none"
      fill={color}
      fontSize={7}
      letterSpacing={-0.3}
      fontWeight="bold"
      fontFamily="HelveticaNeue-Bold, Helvetica Neue, sans-serif"
    >
      10
    </Text>
  );
}

export const IconSkipBackward = (props: IconProps) => (
  <PlayerIcon {...props}>
    <Polyline points="1,4 1,10 7,10" />
    <Path d="M3.51 15a9 9 0 1 0 2.13-9.36L1 10" />
    <Seconds x={12} color={props.color} />
  </PlayerIcon>
);

export const IconSkipForward = (props: IconProps) => (
  <PlayerIcon {...props}>
    <Polyline points="23,4 23,10 17,10" />
    <Path d="M20.49 15a9 9 0 1 1-2.13-9.36L23 10" />
    <Seconds x={11} color={props.color} />
  </PlayerIcon>
);

const IconPlay = (props: IconProps) => (
  <PlayerIcon {...props}>
    <Polygon points="5,3 19,12 5,21" fill={props.color ?? colors.white1} />
  </PlayerIcon>
);

const IconPause = (props: IconProps) => (
  <PlayerIcon {...props}>
    <Path d="M6 4h4v16H6zM14 4h4v16h-4z" stroke="none" fill={props.color ?? colors.white1} />
  </PlayerIcon>
);

const IconReplay = (props: IconProps) => (
  <PlayerIcon {...props}>
    <Polyline points="1,4 1,10 7,10" />
    <Path d="M3.51 15a9 9 0 1 0 2.13-9.36L1 10" />
  </PlayerIcon>
);

/** A speedometer: half a dial, its marks and the needle. */
export const IconPlaybackSpeed = (props: IconProps) => (
  <PlayerIcon {...props}>
    <Path d="M2 16a10 10 0 0 1 20 0M4.5 16H5M6.7 10.7l.35.35M12 8.5V9M17.3 10.7l-.35.35M19.5 16H19M12 16l4-4" />
  </PlayerIcon>
);

interface ThemedProps extends Omit<IconProps, 'color'> {
  /** Takes the place of the screen's theme. */
  readonly appTheme?: AppTheme;
  readonly colorLight?: IconProps['color'];
  readonly colorDark?: IconProps['color'];
}

const themed = (Icon: (props: IconProps) => ReactNode) => (props: ThemedProps) => <IconThemed Icon={Icon} {...props} />;

export const IconPlayCircleThemed = themed(IconPlayCircle);
export const IconPauseCircleThemed = themed(IconPauseCircle);
export const IconSkipBackwardThemed = themed(IconSkipBackward);
export const IconSkipForwardThemed = themed(IconSkipForward);
export const IconPlayThemed = themed(IconPlay);
export const IconPauseThemed = themed(IconPause);
export const IconReplayThemed = themed(IconReplay);
