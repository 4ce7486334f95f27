import { type ReactNode, useEffect, useRef, useState } from 'react';
import { ActivityIndicator, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { press } from '../press';
import { scrolling } from '../scrolling';
import type { RefreshControlProps } from './types';

const TRIGGER = 64; // from here on letting go refreshes
const RESISTANCE = 0.5;
const SLOP = 8; // less is no drag yet

interface Props extends RefreshControlProps {
  /** The scroll view gives both: it puts itself inside. */
  readonly style?: StyleProp<ViewStyle>;
  readonly children?: ReactNode;
}

/** The toolkit's own draws the list and hears no pull. */
export function RefreshControl({ refreshing, onRefresh, style, children }: Props) {
  const frame = useRef<View>(null);
  const pull = usePull(frame, refreshing, onRefresh);
  const isShown = refreshing || pull > 0;
  const place = refreshing ? RESTING : pull;
  return (
    <View ref={frame} style={style}>
      {children}
      {isShown && (
        <View style={[styles.band, { transform: [{ translateY: place }] }]}>
          <View style={[styles.disc, { opacity: refreshing ? 1 : pull / TRIGGER }]} testID="RefreshIndicator">
            <ActivityIndicator animating={refreshing} hidesWhenStopped={false} color="#555" />
          </View>
        </View>
      )}
    </View>
  );
}

/** How far the list is pulled down right now. */
function usePull(frame: { readonly current: View | null }, refreshing: boolean, onRefresh?: () => void): number {
  const [pull, setPull] = useState(0);
  const latest = useRef({ refreshing, onRefresh });
  latest.current = { refreshing, onRefresh };

  useEffect(() => {
    const view = frame.current;
    const element = view as unknown as HTMLElement | null;
    const list = element?.firstElementChild;
    if (!element || !list) return;
    let start: { readonly x: number; readonly y: number } | undefined;
    let distance = 0;
    const move = (to: number) => {
      distance = to;
      setPull(to);
    };
    const isAtTop = () => list.scrollTop <= 0;
    const follow = () => scrolling.wantDownwardDrags(view, isAtTop());
    const begin = ({ clientX: x, clientY: y, isPrimary }: PointerEvent) => {
      start = isPrimary && isAtTop() && !latest.current.refreshing ? { x, y } : undefined;
    };
    const drag = ({ clientX, clientY }: PointerEvent) => {
      if (!start) return;
      const down = clientY - start.y;
      const isSideways = distance === 0 && Math.abs(clientX - start.x) > Math.max(SLOP, down);
      if (isSideways || down < -SLOP || !isAtTop()) start = undefined;
      if (start && distance === 0 && down > SLOP) press.cancel();
      move(start && down > SLOP ? Math.min((down - SLOP) * RESISTANCE, TRIGGER * 1.5) : 0);
    };
    const end = () => {
      const isFarEnough = start !== undefined && distance >= TRIGGER && !latest.current.refreshing;
      cancel();
      if (isFarEnough) latest.current.onRefresh?.();
    };
    const cancel = () => {
      start = undefined;
      if (distance > 0) move(0);
    };
    follow();
    list.addEventListener('scroll', follow, { passive: true });
    element.addEventListener('pointerdown', begin);
    const { defaultView: window } = element.ownerDocument;
    window?.addEventListener('pointermove', drag);
    window?.addEventListener('pointerup', end);
    window?.addEventListener('pointercancel', cancel);
    return () => {
      list.removeEventListener('scroll', follow);
      element.removeEventListener('pointerdown', begin);
      window?.removeEventListener('pointermove', drag);
      window?.removeEventListener('pointerup', end);
      window?.removeEventListener('pointercancel', cancel);
    };
  }, [frame]);
  return pull;
}

const DISC = 40;
const RESTING = DISC + 8; // wholly in sight
const styles = StyleSheet.create({
  band: { position: 'absolute', top: -DISC, start: 0, end: 0, alignItems: 'center', pointerEvents: 'none' },
  disc: {
    width: DISC,
    height: DISC,
    borderRadius: DISC / 2,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#fff',
    boxShadow: '0 1px 6px #0005',
  },
});
