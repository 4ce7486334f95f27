import { requireNativeModule } from 'expo';
import { NavigationBar } from 'expo-navigation-bar';
import { StatusBar } from 'react-native';
import type { SystemBars } from './types';

/** `NavigationBar.setStyle` tells a style only once, but while something plays the app outlives its window. */
const nativeBar = requireNativeModule<{ setStyle(style: 'light' | 'dark'): Promise<void> }>('ExpoNavigationBar');

export const systemBars: SystemBars = {
  setStatusBar({ style, color, hidden, animated = false }) {
    if (style) StatusBar.setBarStyle(style === 'light' ? 'light-content' : 'dark-content', animated);
    if (color) StatusBar.setBackgroundColor(color, animated);
    if (hidden !== undefined) StatusBar.setHidden(hidden, animated ? 'fade' : 'none');
  },
  async setNavigationBar({ style, hidden }) {
    if (style) await nativeBar.setStyle(style);
    if (hidden !== undefined) NavigationBar.setHidden(hidden);
  },
};
