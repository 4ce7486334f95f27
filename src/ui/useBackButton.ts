import { useEffect, useRef } from 'react';
import { backButton } from '@/platform/backButton';

/** Takes every press of the back button while `isActive`; nothing behind the caller hears of it. */
export function useBackButton(isActive: boolean, onBack: () => void): void {
  const latest = useRef(onBack);
  latest.current = onBack;
  useEffect(() => {
    if (!isActive) return;
    return backButton.subscribe(() => {
      latest.current();
      return true;
    });
  }, [isActive]);
}
