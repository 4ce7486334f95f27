/*
 * Wraps the app in the safe area provider and hands insets and frame to the screen measures
 * whenever they change. AreaReporter draws nothing and must stay inside the provider, from which
 * its hooks read.
 */
import { useEffect } from 'react';
import {
  initialWindowMetrics,
  SafeAreaProvider,
  useSafeAreaFrame,
  useSafeAreaInsets,
} from 'react-native-safe-area-context';
import { missedTouches } from '../press/index.native';
import { setArea } from '../screen/measures.native';
import type { AppRoot as Contract } from './types';

function AreaReporter() {
  const insets = useSafeAreaInsets();
  const frame = useSafeAreaFrame();
  useEffect(() => setArea({ insets, frame }), [insets, frame]);
  return null;
}

export const AppRoot: Contract = ({ children }) => (
  <SafeAreaProvider initialMetrics={initialWindowMetrics} {...missedTouches}>
    <AreaReporter />
    {children}
  </SafeAreaProvider>
);
