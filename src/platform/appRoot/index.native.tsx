import { useEffect } from 'react';
import { initialWindowMetrics, SafeAreaProvider, useSafeAreaInsets } from 'react-native-safe-area-context';
import { setInsets } from '../screen/measures.native';
import type { AppRoot as Contract } from './types';

function InsetsReporter() {
  const insets = useSafeAreaInsets();
  useEffect(() => setInsets(insets), [insets]);
  return null;
}

export const AppRoot: Contract = ({ children }) => (
  <SafeAreaProvider initialMetrics={initialWindowMetrics}>
    <InsetsReporter />
    {children}
  </SafeAreaProvider>
);
