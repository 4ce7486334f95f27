/*
 * Fills the place of an empty list with an optional message and an optional button below it. Each
 * part depends on its own prop, so with neither given just the padded column is left.
 */
import { StyleSheet, View } from 'react-native';
import { useTranslate } from '@/i18n/LocaleProvider';
import { Button } from '@/ui/Button';
import { GUTTER_HORIZONTAL, GUTTER_VERTICAL_SMALL } from '@/ui/metrics';
import { Typography } from '@/ui/Typography';

export interface VideoListEmptyProps {
  readonly emptyMessage?: string;
  readonly emptyButtonLabel?: string;
  /**
   * Decides whether there is a button; a label without it draws nothing. An empty label falls back
   * to the translated default.
   */
  readonly onPressEmptyButton?: () => void;
}

/** What a list says when it has nothing to show, and where to go from there. */
export function VideoListEmpty({ emptyMessage, emptyButtonLabel, onPressEmptyButton }: VideoListEmptyProps) {
  const t = useTranslate();
  return (
    <View style={styles.column}>
      {emptyMessage && (
        <Typography type="body1" textAlign="center">
          {emptyMessage}
        </Typography>
      )}
      {onPressEmptyButton && (
        <Button
          blue
          text={emptyButtonLabel || t('videoList.discover')}
          onPress={onPressEmptyButton}
          style={styles.button}
          testID="VideoList_EmptyButton"
        />
      )}
    </View>
  );
}

/**
 * Centring needs a parent with height to spare, which `VideoList` provides by letting its content
 * grow while it has no items.
 */
const styles = StyleSheet.create({
  column: {
    flexGrow: 1,
    justifyContent: 'center',
    padding: GUTTER_HORIZONTAL,
    gap: GUTTER_VERTICAL_SMALL,
  },
  button: { alignSelf: 'flex-start' },
});
