import { useEffect, useLayoutEffect, useRef } from 'react';
import { backButton } from '@/platform/backButton';

/** Closes an open sheet at the back button, and when its player goes. Without a function the button means the page. */
export function useDismissal(isOpen: boolean, onDismiss: (() => void) | undefined): void {
  const dismiss = useRef(onDismiss);
  useLayoutEffect(() => {
    dismiss.current = onDismiss;
  });
  const isDismissable = onDismiss !== undefined;
  useEffect(() => {
    if (!isOpen || !isDismissable) return;
    return backButton.subscribe(() => {
      dismiss.current?.();
      return true;
    });
  }, [isOpen, isDismissable]);
  useEffect(() => () => dismiss.current?.(), []);
}
