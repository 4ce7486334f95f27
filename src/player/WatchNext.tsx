/*
 * Lays a card with a message and two buttons over its parent. The seconds left are one piece of
 * state: an interval lowers it, the message shows it, and an effect tells the parent once it has
 * reached 0 while the countdown runs. Both buttons halt the interval before they call the parent.
 * Nothing here hides the card, so taking it away is up to the parent.
 */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTranslate } from '@/i18n/LocaleProvider';
import { Button } from '@/ui/Button';
import { CacheableImage } from '@/ui/CacheableImage';
import { colors } from '@/ui/colors';
import { fillParent } from '@/ui/fillParent';
import { useScreenDimensions } from '@/ui/navigation/navDimensions';
import { Typography } from '@/ui/Typography';

interface Props {
  /** How long the next talk waits. */
  readonly seconds?: number;
  /** Whether it then begins by itself. */
  readonly autoPlayNext?: boolean;
  /** The countdown rests. */
  readonly isWaiting?: boolean;
  readonly thumbnailUrl?: string;
  readonly onPressPlayNext?: () => void;
  readonly onAutoPlayNext?: () => void;
  readonly onPressCancel?: () => void;
}

const TICK_MS = 1_000;
/**
 * Also the border between the two card styles. On a screen of 800 by 400 the ratio is 2, above
 * 1.78, so the card takes the full height and is about 711 wide; on 400 by 800 it is 0.5, so the
 * card takes the full width and is 225 high.
 */
const SHAPE = 16 / 9;

const LARGEST_LABEL = 1.3; // two buttons share the width of a small phone

/** Offers the next talk over the last picture of the one that has ended. */
export default function WatchNext(props: Props) {
  const { seconds = 5, autoPlayNext = true, isWaiting = false, thumbnailUrl } = props;
  const { onPressPlayNext, onAutoPlayNext, onPressCancel } = props;
  const t = useTranslate();
  const { width, height } = useScreenDimensions();
  const { count, stop } = useCountdown(seconds, autoPlayNext && !isWaiting, onAutoPlayNext);
  return (
    <View style={styles.overlay} testID="WatchNext_Overlay">
      <View style={[styles.card, width / height >= SHAPE ? styles.high : styles.wide]} testID="WatchNext_Card">
        {thumbnailUrl && <CacheableImage source={{ uri: thumbnailUrl }} resizeMode="cover" style={fillParent} />}
        <View style={[fillParent, styles.veil]} />
        <Typography type="body1" color={colors.white1} textAlign="center" testID="WatchNext_Countdown">
          {autoPlayNext ? t('player.watchNextPlayingIn', { seconds: count }) : t('player.watchNextPlayNext')}
        </Typography>
        <View style={styles.buttons}>
          <Button
            ghostWhite
            text={t('player.watchNextClose')}
            accessibilityLabel={t('a11y.common.dismiss')}
            onPress={() => {
              // Without this the interval would go on towards onAutoPlayNext for as long as the
              // card stays mounted after the press.
              stop();
              onPressCancel?.();
            }}
            maxFontSizeMultiplier={LARGEST_LABEL}
            style={styles.button}
            testID="WatchNext_Cancel"
          />
          <Button
            block
            white
            text={t('player.watchNextPlayNext')}
            accessibilityLabel={t('a11y.watchNext.playNext')}
            onPress={() => {
              stop();
              onPressPlayNext?.();
            }}
            maxFontSizeMultiplier={LARGEST_LABEL}
            style={styles.button}
            textStyle={styles.darkLabel}
            testID="WatchNext_PlayNext"
          />
        </View>
      </View>
    </View>
  );
}

/** Calls back once, at 0; never after it was stopped. */
function useCountdown(seconds: number, isRunning: boolean, onEnd: (() => void) | undefined) {
  const [count, setCount] = useState(seconds);
  // Kept in a ref so that the buttons can clear an interval which an effect began.
  const ticker = useRef<ReturnType<typeof setInterval> | undefined>(undefined);
  const stop = () => clearInterval(ticker.current);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another length begins to tick anew.
  useEffect(() => {
    // A rest clears the interval and leaves the count alone: stopped at 3, it goes on from 3 after
    // a whole new second.
    if (!isRunning) return undefined;
    // Reads the count from the state and not from the closure, so one interval serves all ticks.
    // From 5 it reaches 0 after five of them and is held there.
    ticker.current = setInterval(() => setCount((left) => Math.max(0, left - 1)), TICK_MS);
    return () => clearInterval(ticker.current);
  }, [isRunning, seconds]);

  // The effect below runs again whenever the parent hands in a new onEnd, which at 0 would report
  // the end a second time.
  const hasEnded = useRef(false);
  useEffect(() => {
    if (!isRunning || count > 0 || hasEnded.current) return;
    hasEnded.current = true;
    clearInterval(ticker.current);
    onEnd?.();
  }, [isRunning, count, onEnd]);
  return { count, stop };
}

const styles = StyleSheet.create({
  overlay: { ...fillParent, backgroundColor: colors.black0, alignItems: 'center', justifyContent: 'center' },
  card: { aspectRatio: SHAPE, justifyContent: 'flex-end', gap: 16, padding: 16, overflow: 'hidden' },
  high: { height: '100%' },
  wide: { width: '100%' },
  veil: { backgroundColor: 'rgba(0, 0, 0, 0.55)' },
  buttons: { flexDirection: 'row', gap: 16 },
  button: { flexGrow: 1, flexShrink: 1, flexBasis: 0, width: 'auto', minWidth: 0, alignSelf: 'stretch' },
  darkLabel: { color: colors.black0 },
});
