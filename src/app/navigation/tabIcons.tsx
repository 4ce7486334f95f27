/*
 * Draws the tab bar's icons as vector shapes of one shared width. Four take their colour from the
 * bar, and the surprise icon picks its own from the theme. Each is hidden from screen readers,
 * being only a picture.
 */
import Svg, { Path } from 'react-native-svg';
import { ICON_WIDTH_SMALL } from '@/ui/metrics';
import { useAppTheme } from '@/ui/theme';

interface TabIconProps {
  /** The tint of the tab bar. */
  readonly color: string;
}

const SIZE = ICON_WIDTH_SMALL;

/**
 * With evenodd the inner outline cuts a hole in the outer one, so the house is drawn as a line
 * though it is filled.
 */
export const NavTabHome = ({ color }: TabIconProps) => (
  <Svg aria-hidden width={SIZE} height={SIZE} viewBox="0 0 23 23">
    <Path
      fill={color}
      fillRule="evenodd"
      d="M10.4 1.4a1.7 1.7 0 0 1 2.2 0l8.3 7.1c.4.3.6.8.6 1.3v10.4c0 .9-.8 1.7-1.7 1.7h-4.6a1.2 1.2 0 0 1-1.2-1.2v-5.2h-5v5.2c0 .7-.5 1.2-1.2 1.2H3.200c-.9 0-1.700-.8-1.700-1.700V9.800c0-.5.2-1 .6-1.300l8.300-7.100Zm1.100 1.600L3.300 10v10.100h3.900v-5.200c0-.7.5-1.200 1.200-1.200h6.200c.7 0 1.200.5 1.200 1.200v5.200h3.900V10L11.500 3Z"
    />
  </Svg>
);

export const NavTabDiscover = ({ color }: TabIconProps) => (
  <Svg aria-hidden width={SIZE} height={SIZE} viewBox="0 0 24 24">
    <Path
      fill={color}
      fillRule="evenodd"
      d="M10.500 2a8.500 8.500 0 1 0 5.200 15.200l4.900 4.900a1 1 0 0 0 1.500-1.500l-4.900-4.900A8.500 8.500 0 0 0 10.500 2Zm0 1.900a6.600 6.600 0 1 1 0 13.200 6.600 6.600 0 0 1 0-13.200Z"
    />
  </Svg>
);

/** White or black by the theme, focused or not: it stands for a surprise, not for a place. */
export function NavTabSurpriseMe() {
  const color = useAppTheme() === 'light' ? 'black' : 'white';
  // The height follows the viewBox, 26 by 24, so no empty space is left above or below: a SIZE of
  // 26 would give a height of 24.
  return (
    <Svg aria-hidden width={SIZE} height={(SIZE * 24) / 26} viewBox="0 0 26 24">
      <Path
        fill={color}
        d="M10 4c.9 5.200 3.100 7.500 8.300 8.500-5.200.9-7.400 3.200-8.300 8.500-.9-5.300-3.200-7.600-8.300-8.500C6.800 11.500 9.100 9.200 10 4ZM20.300 1c.5 2.900 1.700 4.100 4.500 4.600-2.800.5-4 1.800-4.500 4.600-.5-2.800-1.700-4.100-4.500-4.600 2.800-.5 4-1.700 4.500-4.600ZM21 16c.4 2 1.300 2.900 3.200 3.300-1.900.4-2.800 1.300-3.200 3.300-.4-2-1.300-2.900-3.200-3.300 1.900-.4 2.800-1.300 3.200-3.300Z"
      />
    </Svg>
  );
}

/**
 * Drawn by stroke, so the colour goes there and fill stays off. The stroke's width is in viewBox
 * units and grows with SIZE.
 */
export const NavTabPodcast = ({ color }: TabIconProps) => (
  <Svg aria-hidden width={SIZE} height={SIZE} viewBox="0 0 24 24" fill="none">
    <Path
      stroke={color}
      strokeWidth={1.5}
      strokeLinecap="round"
      strokeLinejoin="round"
      d="M3 17v-4a9 9 0 0 1 18 0v4M3 16.500A1.500 1.500 0 0 1 4.500 15H6a1.500 1.500 0 0 1 1.500 1.500v3A1.500 1.500 0 0 1 6 21H5a2 2 0 0 1-2-2v-2.500ZM21 16.500a1.500 1.500 0 0 0-1.500-1.500H18a1.500 1.500 0 0 0-1.500 1.500v3A1.500 1.500 0 0 0 18 21h1a2 2 0 0 0 2-2v-2.500Z"
    />
  </Svg>
);

/**
 * The tall viewBox is fitted into a square and centred: at a SIZE of 20 the shape takes 16 across,
 * with 2 free on either side.
 */
export const NavTabMyLibrary = ({ color }: TabIconProps) => (
  <Svg aria-hidden width={SIZE} height={SIZE} viewBox="0 0 16 20" fill="none">
    <Path
      stroke={color}
      strokeWidth={1.5}
      strokeLinecap="round"
      strokeLinejoin="round"
      d="M15 19l-7-5-7 5V3a2 2 0 0 1 2-2h10a2 2 0 0 1 2 2v16Z"
    />
  </Svg>
);
