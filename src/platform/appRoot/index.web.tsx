import { InteractionManager, StyleSheet, View, type ViewProps } from 'react-native';
import { SafeAreaFrameContext, SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { layoutDirection } from '../layoutDirection';
import { screen } from '../screen';
import { useObservable } from '../useObservable';
import type { AppRoot as Contract } from './types';

// Lists draw their next rows through this, by default in an idle moment of the browser. On a busy device there may be
// none for minutes, and the list would end in the middle.
InteractionManager.setDeadline(8); // milliseconds at a time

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
