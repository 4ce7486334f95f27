import type { ComponentProps } from 'react';
import Svg, { Circle, Path } from 'react-native-svg';

/** The round play button over a poster. */
export const PlayerPlayCircular = (props: ComponentProps<typeof Svg>) => (
  <Svg aria-hidden width={60} height={60} viewBox="0 0 60 60" {...props}>
    <Circle cx={30} cy={30} r={29.125} stroke="#fff" strokeWidth={1.75} fill="#000" fillOpacity={0.5} />
    <Path d="M24.5 20.2c0-1.2 1.3-1.9 2.3-1.3l14.6 9.8c.9.6.9 2 0 2.6l-14.6 9.8c-1 .6-2.3-.1-2.3-1.3z" fill="#fff" />
  </Svg>
);
