import { StyleSheet, View } from 'react-native';
import { useTranslate } from '@/i18n/LocaleProvider';
import { APP_WIDTH, GUTTER_HORIZONTAL, GUTTER_VERTICAL_SMALL } from '@/ui/metrics';
import { Typography } from '@/ui/Typography';

interface Props {
  readonly media?: { readonly title?: string; readonly speakers?: string };
  readonly isPortrait?: boolean;
  /** Announces the talk that follows. */
  readonly watchNext?: boolean;
}

/** Names the talk where no page around the picture does. */
export function MediaPlayerControlsHeader({ media, isPortrait, watchNext }: Props) {
  const t = useTranslate();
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
      <Typography type="body1" appTheme="dark" numberOfLines={2} testID="Player_TitleLabel">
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
    end: GUTTER_HORIZONTAL,
    maxWidth: APP_WIDTH,
  },
});
