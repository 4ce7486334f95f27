/*
 * Draws an info button with a tooltip about view counts, and exports the icon on its own. A press
 * asks for the button's place in the window and starts a short timer; the answer goes into state
 * as the tooltip's anchor, and the timer then flips the visible flag. The tooltip's close request,
 * its dismiss button and a screen change all set that flag to false.
 */
import { type ComponentProps, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { useTranslate } from '@/i18n/LocaleProvider';
import { screen } from '@/platform/screen';
import { colors } from './colors';
import { type Point, Tooltip, tooltipColors } from './Tooltip';
import { Touchable } from './Touchable';
import { Typography } from './Typography';
import { useRouteAppTheme } from './theme';

const REACH = 14;
const OPEN_DELAY_MS = 200; // the button's place on the screen arrives meanwhile

/** Explains what a view count includes. */
export function InfoMsg() {
  const t = useTranslate();
  const theme = useRouteAppTheme();
  const [isOpen, setIsOpen] = useState(false);
  const [iconPosition, setIconPosition] = useState<Point>({ x: 0, y: 0 });
  const button = useRef<View>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // A press just before unmounting would otherwise still set state 200 ms later.
  useEffect(() => () => clearTimeout(timer.current), []);

  const open = () => {
    // The answer comes through a callback, so the position is not yet known when this call
    // returns. A button 16 high at pageX 100, pageY 300 gives x 98 and y 300 + 16 - 6 = 310.
    button.current?.measure((_x, _y, _width, height, pageX, pageY) =>
      setIconPosition({ x: pageX - 2, y: pageY + height - 6 }),
    );
    // A second press within the delay replaces the first timer, so two quick presses flip the flag
    // once and not twice.
    clearTimeout(timer.current);
    // The flag is read when the timer fires, not when the button is pressed.
    timer.current = setTimeout(() => setIsOpen((was) => !was), OPEN_DELAY_MS);
  };
  const close = () => setIsOpen(false);
  // The button is elsewhere once the device has turned.
  useEffect(() => screen.subscribe(() => setIsOpen(false)), []);

  const { card, border } = tooltipColors[theme];
  const isLight = theme === 'light';
  return (
    <>
      <Touchable
        ref={button}
        accessibilityLabel={t('a11y.videoScreen.viewsInfo')}
        hitSlop={REACH}
        onPress={open}
        style={styles.button}
        testID="InfoMsg_InfoButton"
      >
        <IconInfo />
      </Touchable>
      <Tooltip visible={isOpen} onClose={close} iconPosition={iconPosition}>
        <View style={[styles.card, { backgroundColor: card, borderColor: border }]}>
          <Typography type="caption">{t('videoScreen.viewsCountInfo')}</Typography>
          <Touchable
            onPress={close}
            style={[styles.dismiss, { backgroundColor: isLight ? colors.black1 : colors.white1 }]}
            testID="InfoMsg_DismissButton"
          >
            <Typography type="caption" weight="semibold" color={isLight ? 'white' : 'black'} numberOfLines={1}>
              {t('common.gotIt')}
            </Typography>
          </Touchable>
        </View>
      </Tooltip>
    </>
  );
}

/**
 * The caller's properties are spread last, so a size or stroke given there replaces the one set
 * here.
 */
export function IconInfo(props: ComponentProps<typeof Svg>) {
  const isLight = useRouteAppTheme() === 'light';
  return (
    <Svg
      aria-hidden
      width={16}
      height={16}
      viewBox="0 0 16 16"
      fill="none"
      stroke={isLight ? colors.light.tertiary : colors.dark.tertiary}
      strokeWidth={1.33333}
      strokeLinecap="round"
      strokeLinejoin="round"
      {...props}
    >
      <Path d="M8 1.333a6.667 6.667 0 1 1 0 13.334A6.667 6.667 0 0 1 8 1.333M8 10.667V8M8 5.333h.007" />
    </Svg>
  );
}

const styles = StyleSheet.create({
  button: { top: 1, marginStart: 4 },
  card: { width: 250, padding: 8, borderRadius: 8, borderWidth: 1, alignItems: 'flex-start' },
  dismiss: {
    marginTop: 10,
    minWidth: 54,
    minHeight: 25,
    paddingHorizontal: 8,
    borderRadius: 6,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
