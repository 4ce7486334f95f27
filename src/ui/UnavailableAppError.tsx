/*
 * Lays a message with an optional button over its parent and fades it in and out. `visible` is
 * only a request: the status runs from hidden through appearing and shown to disappearing and
 * back, and the two resting states alone react to the request. A check during render starts each
 * fade, and the end of the animation completes it. What is drawn comes from the snapshot, so the
 * component must stay mounted for the fade-out to be seen.
 */
import { useEffect, useRef, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { appStyles } from './appStyles';
import { Button } from './Button';
import { fillParent } from './fillParent';
import { GUTTER_HORIZONTAL, GUTTER_VERTICAL_SMALL, Z_INDEX_UNAVAILABLE } from './metrics';
import { Typography } from './Typography';
import { useRouteAppTheme } from './theme';

const FADE_MS = 300;

interface Content {
  readonly title?: string;
  readonly description?: string;
  readonly actionLabel?: string;
  readonly action?: () => void;
}

type Status = 'hidden' | 'appearing' | 'shown' | 'disappearing';

/** Stands in front of the whole app when it cannot be used. */
export function UnavailableAppError({ visible, ...content }: Content & { readonly visible: boolean }) {
  const [status, setStatus] = useState<Status>('hidden');
  // What it said when it appeared, so that nothing changes while it fades out.
  const [snapshot, setSnapshot] = useState<Content>(content);
  // One animated value for the life of the component. It starts at 0, so the first frame of the
  // first appearance is transparent.
  const opacity = useRef(new Animated.Value(0)).current;
  const isLight = useRouteAppTheme() === 'light';

  // Setting state during render makes React render again before anything is painted. If `visible`
  // turns false 100 ms into the fade-in, nothing happens until the status is 'shown' at 300 ms;
  // then this line starts the fade-out.
  if (status === 'shown' && !visible) setStatus('disappearing');
  if (status === 'hidden' && visible) {
    // Taken only on leaving 'hidden': a title that changes while the message is up shows at its
    // next appearance.
    setSnapshot(content);
    setStatus('appearing');
  }

  useEffect(() => {
    if (status !== 'appearing' && status !== 'disappearing') return;
    const isAppearing = status === 'appearing';
    const fade = Animated.timing(opacity, { toValue: isAppearing ? 1 : 0, duration: FADE_MS, useNativeDriver: true });
    // A stopped animation reports `finished` as false, so the cleanup below cannot push the status
    // on.
    fade.start(({ finished }) => finished && setStatus(isAppearing ? 'shown' : 'hidden'));
    return () => fade.stop();
  }, [status, opacity]);

  // Has to come after the hooks, which must run in the same order in every render.
  if (status === 'hidden') return null;
  const { title, description, actionLabel, action } = snapshot;
  return (
    <Animated.View
      testID="UnavailableAppError"
      style={[styles.overlay, isLight ? appStyles.backgroundLightMode : appStyles.backgroundDarkMode, { opacity }]}
    >
      <Typography type="h1" hideIfEmpty testID="UnavailableAppErrorTitle">
        {title}
      </Typography>
      <Typography type="body1" hideIfEmpty testID="UnavailableAppErrorDescription">
        {description}
      </Typography>
      {actionLabel && action && (
        <View style={styles.action}>
          <Button accessible text={actionLabel} onPress={action} testID="UnavailableAppErrorButton" />
        </View>
      )}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  overlay: {
    ...fillParent,
    zIndex: Z_INDEX_UNAVAILABLE,
    justifyContent: 'center',
    paddingHorizontal: GUTTER_HORIZONTAL,
    gap: GUTTER_VERTICAL_SMALL,
  },
  action: { flexDirection: 'row' },
});
