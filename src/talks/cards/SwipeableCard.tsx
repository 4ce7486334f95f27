/*
 * Draws a card with an action page hidden beside it and slides both with one horizontal pan. A
 * drag feeds `_swipeTranslateX`; on release `judgeDrag` picks between springing back, resting open
 * and removal. A change of `isOpenSwipeable` and the remove button use the same open animation as
 * a drag. Removal keeps an order: slide out (skipped when the action itself is pressed), fade,
 * hide, then tell the owner. Position and drag flags are instance fields, as they change without a
 * render.
 */
import { Component, type ReactNode } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import {
  Gesture,
  GestureDetector,
  type PanGesture,
  type PanGestureHandlerEventPayload,
} from 'react-native-gesture-handler';
import { isRTLLocale, t } from '@/i18n/locale';
import { haptics } from '@/platform/haptics';
import { screen } from '@/platform/screen';
import { colors } from '@/ui/colors';
import { IconClose } from '@/ui/icons';
import { GUTTER_HORIZONTAL, GUTTER_VERTICAL, GUTTER_VERTICAL_SMALL } from '@/ui/metrics';
import { Touchable } from '@/ui/Touchable';
import { Typography } from '@/ui/Typography';
import { fadeRange, judgeDrag, OPEN_POSITION, REMOVED_POSITION } from './swipe';

type PanEvent = Pick<PanGestureHandlerEventPayload, 'translationX' | 'velocityX'>;

interface Props {
  readonly contentId: string;
  readonly children?: ReactNode;
  readonly onPress: () => void;
  readonly accessibilityLabel?: string;
  readonly menu?: ReactNode;
  /** Called once the card is gone from the screen. */
  readonly onSwipeAction?: (contentId: string) => void;
  readonly swipeLabel?: string;
  readonly showRemoveButton?: boolean;
  /** Changed by the card's menu; drags and taps leave it as it is. */
  readonly isOpenSwipeable: boolean;
  readonly setShrunk: (isShrunk: boolean) => void;
  readonly index?: number;
  readonly hasTopics: boolean;
  /**
   * Read, like `hasTopics` and `smallThumb`, through `fadeRange`, which is handed the props whole.
   */
  readonly title?: string;
  readonly smallThumb?: boolean;
}

/**
 * `isOpen` picks the thresholds of the pan, while the position lives in the animated value.
 * `isShrunk` turns true once and stays so.
 */
interface State {
  readonly isOpen: boolean;
  readonly isShrunk: boolean;
}

const SETTLE_MS = 250;
/**
 * A drag that removes takes 150 + 200 = 350 ms until the owner hears of it, a press on the action
 * just the 200 of the fade.
 */
const SLIDE_AWAY_MS = 150;
const FADE_MS = 200;
/** A browser reports the end of a drag also as a click on what lies under the finger, on a busy device a little late. */
const CLICK_AFTER_DRAG_MS = 500;
/** Travel from which a movement is a drag, and no tap or scroll. */
const DRAG_FROM = 10;

/**
 * Multiplying by this makes travel towards the start negative in both reading directions: -40 * 1
 * and 40 * -1 both give -40.
 */
const direction = () => (isRTLLocale() ? -1 : 1);

/** A card of the library that is dragged towards the start to open it or, further or faster, to remove it. */
export class ContentListThumbItemSwipeable extends Component<Props, State> {
  _swipeTranslateX = new Animated.Value(0);
  /**
   * Copy kept by the listener, since an `Animated.Value` has no public way to be read on the spot.
   */
  _swipeTranslateXValue = 0;
  /**
   * Where the card rests. The translation of each drag starts from 0 again and is added to this.
   */
  _translateXOffset = 0;
  _shrinkerValue = new Animated.Value(0);
  _opacity: Animated.AnimatedInterpolation<number> | undefined;
  _panActive = false;
  _dragEndedAt = 0;
  /**
   * Set once and left set, so that a second press during the fade does not report the removal
   * twice.
   */
  _removing = false;
  _panGesture: PanGesture;
  _panGestureIsOpen = false;
  _offsetListener: string;

  constructor(props: Props) {
    super(props);
    this.state = { isOpen: false, isShrunk: false };
    this._offsetListener = this._swipeTranslateX.addListener(({ value }) => {
      this._swipeTranslateXValue = value;
    });
    this._updateShrinkerHeight();
    this._panGesture = this._buildPanGesture(false);
  }

  // Named, since handlers written where the recogniser is built are taken to the UI thread, where there is no card.
  _onPanBegin = (): void => {
    // A new touch ends the wait for a late click, so a real tap soon after a drag still counts.
    this._dragEndedAt = 0;
  };

  _onPanStart = (): void => {
    this._panActive = true;
  };

  _onPanUpdate = ({ translationX }: PanEvent): void => {
    const offset = translationX + this._translateXOffset;
    // Positions past the closed edge are dropped: left to right, a closed card follows -30 and
    // ignores 5.
    if (offset * direction() <= 0) this._swipeTranslateX.setValue(offset);
  };

  _onPanEnd = ({ translationX, velocityX }: PanEvent): void => {
    // Judged by this drag alone, without the resting offset, so pulling an open card back closes
    // it. Speed is turned from seconds to milliseconds: left to right, a `velocityX` of -2100 at a
    // pixel ratio of 2 becomes -4.2, fast enough to remove.
    const outcome = judgeDrag({
      travel: translationX * direction(),
      speed: (velocityX / 1000) * screen.current().pixelRatio * direction(),
    });
    if (outcome === 'remove') this._animateRemove();
    else if (outcome === 'open') this._animateOpen();
    else this._animateClose();
  };

  _onPanFinalize = (_event: PanEvent, hasCompleted: boolean): void => {
    // Finalize also comes for touches that became no drag, such as taps and scrolls; those must
    // leave the position alone.
    if (!this._panActive) return;
    // Closing wins over a slide already under way, because a new animation on the same value stops
    // the earlier one.
    if (!hasCompleted) this._animateClose();
    this._panActive = false;
    this._dragEndedAt = Date.now();
  };

  _buildPanGesture(isOpen: boolean): PanGesture {
    const sign = direction();
    const pan = Gesture.Pan()
      .maxPointers(1)
      .withTestId('content-swipe-pan')
      .runOnJS(true)
      .failOffsetY([-DRAG_FROM, DRAG_FROM])
      .onBegin(this._onPanBegin)
      .onStart(this._onPanStart)
      .onUpdate(this._onPanUpdate)
      .onEnd(this._onPanEnd)
      .onFinalize(this._onPanFinalize);
    // An open card may be dragged either way. A closed one wakes up towards the start and gives up
    // the other way: left to right, active at -10 and failed at 10.
    if (isOpen) return pan.activeOffsetX([-DRAG_FROM, DRAG_FROM]);
    return pan.activeOffsetX(-DRAG_FROM * sign).failOffsetX(DRAG_FROM * sign);
  }

  _getPanGesture(): PanGesture {
    const { isOpen } = this.state;
    // Rebuilt when `isOpen` changes; other renders hand the detector the same object.
    if (isOpen !== this._panGestureIsOpen) {
      this._panGesture = this._buildPanGesture(isOpen);
      this._panGestureIsOpen = isOpen;
    }
    return this._panGesture;
  }

  _setOpen(isOpen: boolean): void {
    if (isOpen !== this.state.isOpen) this.setState({ isOpen });
  }

  _updateShrinkerHeight(): void {
    const range = fadeRange(this.props);
    // Starts at the full range, which is opacity 1; with a range of 130, a value of 65 gives 0.5.
    this._shrinkerValue = new Animated.Value(range);
    this._opacity = this._shrinkerValue.interpolate({ inputRange: [0, range], outputRange: [0, 1] });
  }

  override componentWillUnmount() {
    this._swipeTranslateX.removeListener(this._offsetListener);
  }

  override componentDidUpdate({ isOpenSwipeable, hasTopics }: Props) {
    // A fresh value during the fade would show the card in full again while the animation drives
    // the old one. The value is a field and not state, hence the forced render.
    if (hasTopics !== this.props.hasTopics && !this._removing) {
      this._updateShrinkerHeight();
      this.forceUpdate();
    }
    // Acts on a change of the prop, so a mere re-render does not undo what a drag has done.
    if (isOpenSwipeable === this.props.isOpenSwipeable) return;
    if (this.props.isOpenSwipeable) this._animateOpen();
    else this._animateClose();
  }

  _slideTo(toValue: number, duration: number) {
    return Animated.timing(this._swipeTranslateX, { toValue, duration, useNativeDriver: true });
  }

  _animateClose = (): void => {
    this._translateXOffset = 0;
    this._slideTo(0, SETTLE_MS).start();
    this._setOpen(false);
  };

  _animateOpen = (): void => {
    this._translateXOffset = OPEN_POSITION * direction();
    this._slideTo(this._translateXOffset, SETTLE_MS).start();
    this._setOpen(true);
  };

  _animateRemove(): void {
    // An interrupted slide reports `finished` as false, and the card is then not removed.
    this._slideTo(REMOVED_POSITION * direction(), SLIDE_AWAY_MS).start(({ finished }) => {
      if (finished) this.animateSwipe();
    });
  }

  animateSwipe = (): void => {
    if (this._removing) return;
    this._removing = true;
    // Driven from JS, unlike the slide. The two values sit on separate views for that reason:
    // sharing one would move this value to the native side, where a JS animation on it throws.
    Animated.timing(this._shrinkerValue, { toValue: 0, duration: FADE_MS, useNativeDriver: false }).start(() => {
      const { contentId, setShrunk, onSwipeAction } = this.props;
      this.setState({ isShrunk: true });
      setShrunk(true);
      haptics.impact('light');
      onSwipeAction?.(contentId);
    });
  };

  onPressItem = (): void => {
    if (this._panActive || Date.now() - this._dragEndedAt < CLICK_AFTER_DRAG_MS) return;
    // Anything but exactly 0 counts as open, also a card still sliding, and the tap then closes
    // it.
    if (this._swipeTranslateXValue === 0) this.props.onPress();
    else this._animateClose();
  };

  /**
   * The row is twice as wide as the frame, which clips it, so moving it uncovers the second page.
   * Rows follow the reading direction, as the signs of the slide do.
   */
  override render() {
    const { contentId, children, menu, index, showRemoveButton, swipeLabel, accessibilityLabel } = this.props;
    if (this.state.isShrunk) return null;
    return (
      <Animated.View
        style={[styles.frame, index === 0 && styles.first, { opacity: this._opacity }]}
        testID={`ContentThumb_${contentId}`}
      >
        <GestureDetector gesture={this._getPanGesture()} touchAction="pan-y">
          <Animated.View style={[styles.pages, { transform: [{ translateX: this._swipeTranslateX }] }]}>
            <View style={styles.page}>
              <View style={showRemoveButton && styles.besideButton}>
                <Touchable
                  onPress={this.onPressItem}
                  withoutFeedback
                  accessibilityLabel={accessibilityLabel}
                  testID={`ContentThumb_Card_${contentId}`}
                >
                  {children}
                </Touchable>
                {menu}
              </View>
              {showRemoveButton && (
                <Touchable
                  onPress={this._animateOpen}
                  retainPress
                  accessibilityLabel={t('a11y.content.remove')}
                  style={styles.button}
                  testID={`ContentThumb_Remove_${contentId}`}
                >
                  <IconClose color={colors.gray1} />
                </Touchable>
              )}
            </View>
            <View style={styles.page}>
              <Touchable onPress={this.animateSwipe} style={styles.action} testID={`ContentThumb_Swipe_${contentId}`}>
                <Typography type="body2" weight="semibold" color={colors.white1}>
                  {swipeLabel ?? t('common.remove')}
                </Typography>
              </Touchable>
            </View>
          </Animated.View>
        </GestureDetector>
      </Animated.View>
    );
  }
}

export const ABOVE_FIRST_ROW = GUTTER_VERTICAL - GUTTER_VERTICAL_SMALL;

const styles = StyleSheet.create({
  frame: { overflow: 'hidden' },
  first: { marginTop: ABOVE_FIRST_ROW },
  pages: { flexDirection: 'row', width: '200%' },
  page: { width: '50%', justifyContent: 'center' },
  besideButton: { marginEnd: GUTTER_HORIZONTAL },
  button: {
    position: 'absolute',
    top: 0,
    end: 0,
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
  },
  action: {
    height: 100,
    paddingHorizontal: GUTTER_HORIZONTAL,
    justifyContent: 'center',
    alignItems: 'flex-start',
    backgroundColor: colors.red1,
  },
});
