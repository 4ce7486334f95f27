/*
 * Draws a single action button, an icon with an optional label, for liking, sharing, saving or
 * downloading a talk. The button keeps no state of its own: whether it is active, disabled or part
 * way through a download comes in through its props. These settle the colour first, then iconOf
 * picks the picture, and the box is drawn around it.
 */
import type { ColorValue } from 'react-native';
import { StyleSheet, View } from 'react-native';
import { ENGAGEMENT_TYPES } from '@/core/enums';
import { colors } from '@/ui/colors';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import { useRouteAppTheme } from '@/ui/theme';
import { DownloadCancel } from './DownloadCancel';
import { Download, Downloaded, Heart, QueueAdd, QueueAdded, Share } from './icons';

export interface EngagementButtonProps {
  /** Any other than like, share, save and download draws nothing. */
  readonly type: string;
  /** Liked, saved or downloaded. */
  readonly active?: boolean;
  readonly onPress?: () => void;
  /** How far a download is, from 0 to 1. */
  readonly value?: number;
  readonly label?: string;
  /** For a button without a label. */
  readonly accessibilityLabel?: string;
  readonly testID?: string;
  readonly isBackgroundTransparent?: boolean;
  readonly iconSize?: number;
  /** Looks and reads disabled, and can still be pressed. */
  readonly disabled?: boolean;
}

const THEMES = {
  light: {
    active: colors.black0,
    inactive: colors.black1,
    disabled: colors.light.tertiary,
    background: colors.white2a,
  },
  dark: {
    active: colors.white1,
    inactive: colors.gray2,
    disabled: colors.gray[400],
    background: colors.brand.secondary,
  },
};

/**
 * Extends the touch area past the drawn box, which is at least 32 high: with 10 above and 10 below
 * it comes to 52.
 */
const HIT_SLOP = { top: 10, bottom: 10, left: 10, right: 10 };

/** One thing to do with a talk. */
export function EngagementButton({
  type,
  active = false,
  onPress,
  value,
  label,
  accessibilityLabel,
  testID = 'EngagementButton',
  isBackgroundTransparent = false,
  iconSize = 16,
  disabled = false,
}: EngagementButtonProps) {
  const theme = THEMES[useRouteAppTheme()];
  const stateColor = active ? theme.active : theme.inactive;
  // Disabled wins over active for the colour, while the shape still follows active: a disabled
  // saved button keeps its saved icon in the disabled colour.
  const icon = iconOf(type, { isActive: active, color: disabled ? theme.disabled : stateColor, size: iconSize, value });
  // An unknown type ends here, before anything is drawn, so that no empty box with a label is left
  // to press.
  if (!icon) return null;
  const hasBackground = !isBackgroundTransparent && !disabled;
  return (
    <Touchable
      onPress={onPress}
      announceDisabled={disabled}
      accessibilityState={{ selected: active }}
      accessibilityLabel={accessibilityLabel}
      hitSlop={HIT_SLOP}
      testID={testID}
    >
      <View style={[styles.box, hasBackground && { backgroundColor: theme.background }]} testID={`${testID}_Wrapper`}>
        {icon}
        {label && (
          <Typography
            type="caption"
            textAlign="center"
            numberOfLines={1}
            ellipsizeMode="middle"
            color={disabled ? theme.disabled : undefined}
          >
            {label}
          </Typography>
        )}
      </View>
    </Touchable>
  );
}

interface IconLook {
  readonly isActive: boolean;
  readonly color: ColorValue;
  readonly size: number;
  readonly value: number | undefined;
}

function iconOf(type: string, { isActive, color, size, value = 0 }: IconLook) {
  const look = { color, size };
  switch (type) {
    case ENGAGEMENT_TYPES.LIKE:
      return <Heart color={color} isActive={isActive} width={size} height={size} />;
    case ENGAGEMENT_TYPES.SHARE:
      return <Share {...look} />;
    case ENGAGEMENT_TYPES.SAVE:
      return isActive ? <QueueAdded {...look} /> : <QueueAdd {...look} />;
    case ENGAGEMENT_TYPES.DOWNLOAD:
      // Active is asked first, so a finished download shows as such whatever value says. Otherwise
      // 0.4 gives the ring with a cross, while 0, 1 or no value gives the plain download icon.
      if (isActive) return <Downloaded {...look} />;
      return value > 0 && value < 1 ? (
        <DownloadCancel color={color} altColor={colors.blue1} ratio={value} width={size} height={size} />
      ) : (
        <Download {...look} />
      );
    default:
      return null;
  }
}

/**
 * An icon of 16 with a padding of 6 above and below makes 28, so minHeight decides the height
 * there; from an icon size above 20 the box grows with the icon.
 */
const styles = StyleSheet.create({
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    minHeight: 32,
    paddingHorizontal: 10,
    paddingVertical: 6,
    borderRadius: 4,
  },
});
