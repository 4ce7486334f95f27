/*
 * Shows a talk's speakers and title as text that lets touches through, with a line above them if
 * the next talk is being announced. The caller chooses between a full-width block in the normal
 * flow and one laid over the top of the picture, while the width of the window decides how many
 * lines the title may take.
 */
import { StyleSheet, View } from 'react-native';
import { styleInOwnDirection } from '@/i18n/inOwnDirection';
import { useTranslate } from '@/i18n/LocaleProvider';
import { screen } from '@/platform/screen';
import { useObservable } from '@/platform/useObservable';
import { APP_WIDTH, GUTTER_HORIZONTAL, GUTTER_VERTICAL_SMALL } from '@/ui/metrics';
import { Typography } from '@/ui/Typography';

interface Props {
  readonly media?: { readonly title?: string; readonly speakers?: string };
  /**
   * Left out, it counts as false and gives the landscape layout.
   */
  readonly isPortrait?: boolean;
  /** Announces the talk that follows. */
  readonly watchNext?: boolean;
}

/**
 * Caps how far the system's font size enlarges the title: a setting of 2 still gives 1.4.
 */
const LARGEST_TEXT = 1.4;
/** What the buttons beside the title take. */
const BUTTONS_WIDTH = 124;

/** Names the talk where no page around the picture does. */
export function MediaPlayerControlsHeader({ media, isPortrait, watchNext }: Props) {
  const t = useTranslate();
  // In a window that can't be turned, a second line would run into the buttons.
  const isNarrow = useObservable(screen).width <= APP_WIDTH;
  // Stands after the hooks, which React must meet in the same order whether there is a talk or
  // not.
  if (!media) return null;
  return (
    <View pointerEvents="none" style={isPortrait ? styles.portrait : styles.landscape} testID="Header">
      {watchNext && (
        <Typography type="h3" appTheme="dark" testID="Player_WatchNextLabel">
          {t('player.watchNext')}
        </Typography>
      )}
      <Typography type="body4" appTheme="dark" hideIfEmpty testID="Player_SpeakerLabel">
        {media.speakers}
      </Typography>
      <Typography
        type="body1"
        appTheme="dark"
        numberOfLines={isNarrow ? 1 : 2}
        maxFontSizeMultiplier={LARGEST_TEXT}
        style={styleInOwnDirection(media.title)}
        testID="Player_TitleLabel"
      >
        {media.title}
      </Typography>
    </View>
  );
}

const styles = StyleSheet.create({
  portrait: {
    width: '100%',
    justifyContent: 'flex-end',
    paddingHorizontal: GUTTER_HORIZONTAL,
    paddingBottom: GUTTER_VERTICAL_SMALL,
  },
  landscape: {
    position: 'absolute',
    top: GUTTER_VERTICAL_SMALL,
    start: GUTTER_HORIZONTAL,
    end: GUTTER_HORIZONTAL + BUTTONS_WIDTH,
    maxWidth: APP_WIDTH,
  },
});
