import { useSyncExternalStore } from 'react';
import { screen } from '@/platform/screen';

const read = () => screen.current().fontScale;

/** The user's text size. Every text reads it, so only a new size draws them anew, not each turn of the device. */
export function useFontScale(): number {
  return useSyncExternalStore(screen.subscribe, read, read);
}
