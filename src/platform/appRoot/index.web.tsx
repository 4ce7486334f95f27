import { StyleSheet, View, type ViewProps } from 'react-native';
import { SafeAreaFrameContext, SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { layoutDirection } from '../layoutDirection';
import { screen } from '../screen';
import { useObservable } from '../useObservable';
import type { AppRoot as Contract } from './types';

// Start and end in styles follow this view's direction, not the page's.
const direction = { dir: layoutDirection.isRtl() ? 'rtl' : 'ltr' } as ViewProps;

export const AppRoot: Contract = ({ children }) => {
  const { width, height, insets } = useObservable(screen);
  return (
    <SafeAreaFrameContext.Provider value={{ x: 0, y: 0, width, height }}>
      <SafeAreaInsetsContext.Provider value={insets}>
        <View {...direction} style={styles.root}>
          {children}
        </View>
      </SafeAreaInsetsContext.Provider>
    </SafeAreaFrameContext.Provider>
  );
};

// As on a phone, a double tap marks no text.
const styles = StyleSheet.create({ root: { flex: 1, userSelect: 'none' } });
