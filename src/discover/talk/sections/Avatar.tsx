import Svg, { Circle, Path } from 'react-native-svg';
import { colors } from '@/ui/colors';
import { AVATAR_SIZE } from '@/ui/metrics';

/** Stands for a person without a picture. */
export const Avatar = () => (
  <Svg
    aria-hidden
    width={AVATAR_SIZE}
    height={AVATAR_SIZE}
    viewBox="0 0 46 46"
    fill="none"
    stroke={colors.gray2}
    strokeWidth={1.75}
  >
    <Circle cx={23} cy={23} r={22} />
    <Circle cx={23} cy={18} r={7.5} />
    <Path d="M8.2 39.2c1.6-7 7.5-11.2 14.8-11.2s13.2 4.2 14.8 11.2" />
  </Svg>
);
