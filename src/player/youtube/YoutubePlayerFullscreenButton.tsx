/*
 * Draws a 44 by 44 button in the bottom right corner of its parent, with an icon and a spoken
 * label that change together. It keeps no mode of its own: the press goes to the caller, and the
 * look follows isFullscreen.
 */
import { StyleSheet } from 'react-native';
import { useTranslate } from '@/i18n/LocaleProvider';
import { colors } from '@/ui/colors';
import { Touchable } from '@/ui/Touchable';
import { IconMaximize, IconMinimize } from '../controls/icons';

interface Props {
  /**
   * Left out, it counts as false, and the button offers to enter full screen.
   */
  readonly isFullscreen?: boolean;
  readonly onPress: () => void;
}

export function YoutubePlayerFullscreenButton({ isFullscreen = false, onPress }: Props) {
  const t = useTranslate();
  const Glyph = isFullscreen ? IconMinimize : IconMaximize;
  return (
    <Touchable
      onPress={onPress}
      accessibilityLabel={t(isFullscreen ? 'a11y.player.exitFullscreen' : 'a11y.player.enterFullscreen')}
      style={styles.button}
      testID="Youtube_FullscreenButton"
    >
      <Glyph />
    </Touchable>
  );
}

const styles = StyleSheet.create({
  button: {
    position: 'absolute',
    right: 12,
    bottom: 12,
    zIndex: 10,
    width: 44,
    height: 44,
    borderRadius: 4,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.black0_60p,
  },
});
