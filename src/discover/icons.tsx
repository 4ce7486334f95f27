/*
 * Draws the search and sort icons as plain SVG and hands each to IconThemed as its `Icon`, a
 * property the exported wrappers leave out of their own.
 */
import type { ComponentProps } from 'react';
import Svg, { Circle, Path } from 'react-native-svg';
import type { IconProps } from '@/ui/icons';
import { IconThemed } from '@/ui/icons';
import { ICON_SIZE, ICON_STROKE } from '@/ui/metrics';

type ThemedProps = Omit<ComponentProps<typeof IconThemed<IconProps>>, 'Icon'>;

function Magnifier({ size = ICON_SIZE, color, testID }: IconProps) {
  // The round cap adds half of 1.6 to the handle's end at 14.4, so the drawing reaches 15.2 and
  // stays within the 16 units.
  const stroke = { stroke: color, strokeWidth: 1.6, strokeLinecap: 'round' } as const;
  return (
    <Svg aria-hidden width={size} height={size} viewBox="0 0 16 16" fill="none" testID={testID}>
      <Circle cx={7} cy={7} r={5} {...stroke} />
      <Path d="M10.8 10.8 14.4 14.4" {...stroke} />
    </Svg>
  );
}

/** Two arrows, up and down. */
function UpAndDown({ size = ICON_SIZE, color, testID }: IconProps) {
  // The path's coordinates are fixed while the view box follows ICON_SIZE: change one with the
  // other.
  return (
    <Svg aria-hidden width={size} height={size} viewBox={`0 0 ${ICON_SIZE} ${ICON_SIZE}`} fill="none" testID={testID}>
      <Path
        d="M8 19V5M4 9l4-4 4 4M16 5v14M12 15l4 4 4-4"
        stroke={color}
        strokeWidth={ICON_STROKE}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Svg>
  );
}

export const SearchIcon = (props: ThemedProps) => <IconThemed Icon={Magnifier} {...props} />;
export const SortOrderIcon = (props: ThemedProps) => <IconThemed Icon={UpAndDown} {...props} />;
