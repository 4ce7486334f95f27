/*
 * Draws line icons for the player's controls as SVG shapes inside `PlayerIcon`, which gets the
 * caller's props. The subtitle icon also sets a default colour of its own, because its lines of
 * text are filled with that colour and not stroked.
 */
import { Path, Polygon } from 'react-native-svg';
import { PlayerIcon } from '@/player/transport/icons';
import { colors } from '@/ui/colors';
import type { IconProps } from '@/ui/icons';

export const IconMaximize = (props: IconProps) => (
  <PlayerIcon {...props}>
    <Path d="M15 3h6v6M9 21H3v-6M21 3l-7 7M3 21l7-7" />
  </PlayerIcon>
);

/**
 * The same two diagonals as in `IconMaximize`, but with the corners at their inner ends, so that
 * the arrows point to the middle.
 */
export const IconMinimize = (props: IconProps) => (
  <PlayerIcon {...props}>
    <Path d="M4 14h6v6M20 10h-6V4M14 10l7-7M3 21l7-7" />
  </PlayerIcon>
);

/** A speech bubble with two lines of text. */
export const IconSubtitlesAvailable = ({ color = colors.white1, ...props }: IconProps) => (
  <PlayerIcon {...props} color={color}>
    <Path d="M5 4h14a2 2 0 0 1 2 2v9a2 2 0 0 1-2 2h-4l-3 3.5L9 17H5a2 2 0 0 1-2-2V6a2 2 0 0 1 2-2z" />
    <Path
      d="M6 8h3.5v1.5H6zM11 8h7v1.5h-7zM6 11.5h5.5V13H6zM13 11.5h2.5V13H13zM17 11.5h1V13h-1z"
      fill={color}
      stroke="none"
    />
  </PlayerIcon>
);

export const IconAirplay = (props: IconProps) => (
  <PlayerIcon {...props}>
    <Path d="M5 17H4a2 2 0 0 1-2-2V5a2 2 0 0 1 2-2h16a2 2 0 0 1 2 2v10a2 2 0 0 1-2 2h-1" />
    <Polygon points="12,15 17,21 7,21" />
  </PlayerIcon>
);
IconAirplay.displayName = 'IconAirplay';
