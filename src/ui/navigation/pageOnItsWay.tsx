import { useNavigationState, useRoute } from '@react-navigation/native';
import { type ReactElement, type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { fillParent } from '@/ui/fillParent';

const ARRIVAL_MS = 350; // as long as a page moves in, and longer than between the taps of a double tap

/**
 * The layout of every page in a stack. One that is coming or going takes no taps: the second tap of a double tap would
 * hit what stands at the same place on the next page.
 */
export const pageLayout = ({ children }: { readonly children: ReactNode }): ReactElement => (
  <PageOnItsWay>{children}</PageOnItsWay>
);

let lastTouchAt = Number.NEGATIVE_INFINITY;
const noteTouch = () => {
  lastTouchAt = Date.now();
  return false; // the touch itself is for the page
};

function PageOnItsWay({ children }: { readonly children: ReactNode }) {
  const { key } = useRoute();
  const isOnTop = useNavigationState(({ routes, index }) => routes[index]?.key === key);
  const isFirst = useNavigationState(({ routes }) => routes[0]?.key === key);
  // The first page of a tab, or of the app's start, stands at once: nothing moves, and no finger is on its way.
  const [hasArrived, setHasArrived] = useState(() => isFirst && Date.now() - lastTouchAt > ARRIVAL_MS);
  useEffect(() => {
    if (!isOnTop) return;
    const timer = setTimeout(() => setHasArrived(true), ARRIVAL_MS);
    return () => {
      clearTimeout(timer);
      setHasArrived(false);
    };
  }, [isOnTop]);
  const takesTaps = isOnTop && hasArrived;
  return (
    <View style={styles.page} onStartShouldSetResponderCapture={noteTouch}>
      <View style={styles.page} pointerEvents={takesTaps ? 'auto' : 'none'}>
        {children}
      </View>
      {/* In a browser what lies deeper, such as a tab bar, may take taps again. */}
      {!takesTaps && <View style={fillParent} collapsable={false} />}
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1 } });
