import { useIsFocused } from '@react-navigation/native';
import { useEffect, useRef } from 'react';
import { backButton } from '@/platform/backButton';

/** While something lies open on the screen that is shown, the back button closes that and leaves the screen alone. */
export function useBackCloses(isOpen: boolean, close: () => void): void {
  const isFocused = useIsFocused();
  const latestClose = useRef(close);
  latestClose.current = close;
  useEffect(() => {
    if (!isOpen || !isFocused) return;
    return backButton.subscribe(() => {
      latestClose.current();
      return true;
    });
  }, [isOpen, isFocused]);
}
