import { NavigationBar } from 'expo-navigation-bar';
import { StatusBar } from 'react-native';
import type { SystemBars } from './types';

export const systemBars: SystemBars = {
  setStatusBar({ style, color, hidden, animated = false }) {
    if (style) StatusBar.setBarStyle(style === 'light' ? 'light-content' : 'dark-content', animated);
    if (color) StatusBar.setBackgroundColor(color, animated);
    if (hidden !== undefined) StatusBar.setHidden(hidden, animated ? 'fade' : 'none');
  },
  async setNavigationBar({ style, hidden }) {
    if (style) NavigationBar.setStyle(style);
    if (hidden !== undefined) NavigationBar.setHidden(hidden);
  },
};
