/*
 * Draws one toast and takes it through its life: it is laid out out of sight until its parts have
 * reported their heights, then slides open, and slides shut before it leaves the store. The
 * store's status starts the leaving when time runs out or an action is pressed; the close button
 * starts it directly. A phase kept in a ref makes sure that leaving happens once and is not undone
 * by a later layout.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { Animated, Easing, type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import { TOAST_STATUS, TOAST_VARIANTS } from '@/core/enums';
import { useTranslate } from '@/i18n/LocaleProvider';
import { Button } from '../Button';
import { colors } from '../colors';
import { IconClose } from '../icons';
import {
  APP_HEIGHT_NEG,
  BUTTON_BASE_HEIGHT,
  GUTTER_HORIZONTAL,
  GUTTER_HORIZONTAL_HALF,
  GUTTER_HORIZONTAL_SMALL,
  GUTTER_VERTICAL,
  ICON_SIZE,
} from '../metrics';
import { SafeAreaView } from '../SafeAreaView';
import { Touchable } from '../Touchable';
import { Typography } from '../Typography';
import { type ToastDetails, useToastStore } from './useToastStore';

const LARGEST_ACTION = 1.3; // two buttons share the width of a small phone
const SLIDE_MS = 500;
const SLIDE_EASING = Easing.bezier(0.215, 0.61, 0.355, 1);
const ACTIONS_HEIGHT = BUTTON_BASE_HEIGHT + GUTTER_HORIZONTAL_SMALL;

/** Of a part that is as high as its text, which changes with the width of the screen. */
function useHeight() {
  // Undefined means not laid out yet, which a height of 0 could not tell.
  const [height, setHeight] = useState<number>();
  const onLayout = useCallback(({ nativeEvent }: LayoutChangeEvent) => setHeight(nativeEvent.layout.height), []);
  return [height, onLayout] as const;
}

/**
 * Also colours the strip below the lowest toast, so that both look like one piece; without a
 * variant it is blue.
 */
export const bandColor = ({ variant }: ToastDetails): string =>
  variant === TOAST_VARIANTS.RED ? colors.red1 : colors.blue1;

export function ToastMessage({ details }: { readonly details: ToastDetails }) {
  const { id, title, message, error, status, actions = [] } = details;
  const t = useTranslate();
  const hide = useToastStore((state) => state.hide);
  const remove = useToastStore((state) => state.remove);
  const [titleHeight, onTitleLayout] = useHeight();
  const [messageHeight, onMessageLayout] = useHeight();
  const [actionsHeight, onActionsLayout] = useHeight();
  // Starts at 0 and is applied only after measuring, so the toast grows from nothing.
  const height = useRef(new Animated.Value(0)).current;
  // A ref, not state: a change must not render, and callbacks that were made earlier must read the
  // newest phase.
  const phase = useRef<'measuring' | 'shown' | 'leaving'>('measuring');

  const hasActions = actions.length > 0;
  // Title and buttons count only where they are drawn; a toast without them would otherwise wait
  // forever for their layout.
  const isMeasured =
    messageHeight !== undefined &&
    !(title && titleHeight === undefined) &&
    !(hasActions && actionsHeight === undefined);
  const textHeight = (titleHeight ?? 0) + (messageHeight ?? 0);
  // With large text the buttons outgrow their usual row.
  const fullHeight = GUTTER_VERTICAL + textHeight + (hasActions ? Math.max(ACTIONS_HEIGHT, actionsHeight ?? 0) : 0);

  // Height is a layout property, which the native driver cannot animate. The end callback runs
  // only when the slide was completed, not when it was stopped or replaced by another one.
  const slideTo = useCallback(
    (toValue: number, onEnd?: () => void) =>
      Animated.timing(height, { toValue, duration: SLIDE_MS, easing: SLIDE_EASING, useNativeDriver: false }).start(
        ({ finished }) => finished && onEnd?.(),
      ),
    [height],
  );

  // Can be called twice, for example when the close button is pressed and the timer runs out
  // during the slide: the second call does nothing. The toast stays in the store until the slide
  // ends, as removing it earlier would unmount it at once.
  const leave = useCallback(() => {
    if (phase.current === 'leaving') return;
    const wasShown = phase.current === 'shown';
    phase.current = 'leaving';
    // Its time can run out before it was ever drawn: then there is nothing to slide away.
    if (wasShown) slideTo(0, () => remove(id));
    else remove(id);
  }, [slideTo, remove, id]);

  // Runs again when the measured height changes, as after a turn of the screen, and slides from
  // the present height to the new one. A toast on its way out is left alone, or it would open
  // again.
  useEffect(() => {
    if (status === TOAST_STATUS.OUT) {
      leave();
    } else if (isMeasured && phase.current !== 'leaving') {
      phase.current = 'shown';
      slideTo(fullHeight);
    }
  }, [status, isMeasured, fullHeight, leave, slideTo]);

  // Stopping keeps the end callback from running. If a new toast has taken over the id meanwhile,
  // the old one's callback would otherwise remove the new one.
  useEffect(() => () => height.stopAnimation(), [height]);

  // The band follows the variant, the area behind the text follows `error`; neither looks at the
  // other.
  const band = { backgroundColor: bandColor(details) };
  const area = { backgroundColor: error ? colors.red1 : colors.blue1 };
  return (
    <SafeAreaView vertical="never" style={[band, !isMeasured && styles.measuring]}>
      <Animated.View style={[styles.toast, isMeasured && { height }]}>
        <View style={[styles.area, hasActions && styles.besideClose, area, isMeasured && { height: textHeight }]}>
          {title ? (
            <View onLayout={onTitleLayout} style={styles.title}>
              <Typography type="body1bold" testID="Toast_Title">
                {title}
              </Typography>
            </View>
          ) : null}
          <View onLayout={onMessageLayout} accessibilityRole="alert" accessibilityLiveRegion="polite">
            <Typography type="body1" color={colors.white1} testID="Toast_Message">
              {message}
            </Typography>
          </View>
          {hasActions && (
            <Touchable
              accessibilityLabel={t('a11y.toast.close')}
              onPress={leave}
              style={styles.close}
              testID="Toast_CloseButton"
            >
              <IconClose />
            </Touchable>
          )}
        </View>
        {hasActions && (
          <View onLayout={onActionsLayout} style={styles.actions}>
            {actions.map((action, index) => (
              <View key={action.title} style={styles.action}>
                <Button
                  block
                  white={index === actions.length - 1}
                  ghostWhite={index < actions.length - 1}
                  text={action.title}
                  maxFontSizeMultiplier={LARGEST_ACTION}
                  testID={`ToastConfirm${index}`}
                  style={styles.button}
                  onPress={() => {
                    // Hidden before the callback runs: if that shows a new toast under the same
                    // id, a later hide would hit the new one.
                    hide(id);
                    action.callback();
                  }}
                />
              </View>
            ))}
          </View>
        )}
      </Animated.View>
    </SafeAreaView>
  );
}

/**
 * Stands on both sides of the close icon; the text area's end padding adds up the same widths, so
 * the text does not run beneath the icon.
 */
const CLOSE_GAP = 8;

const styles = StyleSheet.create({
  measuring: { position: 'absolute', right: APP_HEIGHT_NEG, width: '100%' },
  toast: { justifyContent: 'center', overflow: 'hidden' },
  area: {
    alignItems: 'flex-start',
    paddingStart: GUTTER_HORIZONTAL,
    paddingEnd: GUTTER_HORIZONTAL_SMALL,
  },
  besideClose: { paddingEnd: CLOSE_GAP + ICON_SIZE + CLOSE_GAP },
  title: { paddingBottom: 4 },
  close: { position: 'absolute', top: 0, end: CLOSE_GAP },
  actions: { flexDirection: 'row', paddingTop: 10, paddingHorizontal: GUTTER_HORIZONTAL_HALF },
  action: { flex: 1, paddingHorizontal: 5 },
  // As high as its neighbour, which an outline may make higher.
  button: { flexGrow: 1, minWidth: 0, width: '100%' },
});
