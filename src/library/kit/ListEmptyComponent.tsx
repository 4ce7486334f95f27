/*
 * Fills the place of an empty list with a centred title, a line of explanation and one button
 * labelled with the translated discover.tabTitle. It does not navigate by itself: a press hands
 * the page's source context to the caller's callback, which decides what follows.
 */
import { StyleSheet, View } from 'react-native';
import { useTranslate } from '@/i18n/LocaleProvider';
import { Button } from '@/ui/Button';
import {
  GUTTER_HORIZONTAL,
  GUTTER_VERTICAL,
  GUTTER_VERTICAL_SMALL,
  isTabletDevice,
  VIDEO_THUMB_SMALL_HEIGHT,
  VIDEO_THUMB_SMALL_WIDTH,
} from '@/ui/metrics';
import { Typography } from '@/ui/Typography';
import { useSourceContext } from './useSourceContext';

interface Props {
  readonly title: string;
  readonly subTitle: string;
  readonly onPressEmptyButton: (sourceContext: string) => void;
}

/** What a list says while there is nothing in it, and the way to something. */
export function ListEmptyComponent({ title, subTitle, onPressEmptyButton }: Props) {
  const t = useTranslate();
  // Taken from the route at each drawing, so a press reports the page type that the route holds by
  // then; Header, for one, changes it through setParams.
  const sourceContext = useSourceContext();
  const browse = t('discover.tabTitle');
  return (
    <View style={styles.box}>
      <View style={styles.block}>
        <Typography type="h3" color="grey" textAlign="center" style={styles.title}>
          {title}
        </Typography>
        <Typography type="body2" color="grey" textAlign="center">
          {subTitle}
        </Typography>
        <View style={styles.button}>
          <Button
            ghostOnly
            block={!isTabletDevice}
            text={browse}
            accessibilityLabel={browse}
            onPress={() => onPressEmptyButton(sourceContext)}
            testID="MyLibrary_Browse"
          />
        </View>
      </View>
    </View>
  );
}

/**
 * The box keeps at least the size of a small video thumbnail, so short texts don't let it
 * collapse. On a tablet the button is centred at its own width, elsewhere it stretches.
 */
const styles = StyleSheet.create({
  box: {
    minWidth: VIDEO_THUMB_SMALL_WIDTH,
    minHeight: VIDEO_THUMB_SMALL_HEIGHT,
    paddingHorizontal: GUTTER_HORIZONTAL,
    marginBottom: GUTTER_VERTICAL,
  },
  block: { marginTop: 2 * GUTTER_VERTICAL, paddingTop: GUTTER_VERTICAL_SMALL },
  title: { marginBottom: GUTTER_VERTICAL_SMALL },
  button: { marginTop: GUTTER_VERTICAL, alignItems: isTabletDevice ? 'center' : 'stretch' },
});
