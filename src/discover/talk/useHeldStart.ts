import { useNavigation } from '@react-navigation/native';
import type { StackNavigationProp } from '@react-navigation/stack';
import { useEffect, useState } from 'react';

const HOLD_MS = 800; // where no transition tells of its end

/**
 * Keeps a talk that was opened to be played from starting while its page still slides in: both at once would stutter.
 */
export function useHeldStart(startPlaying: boolean, isHeld: boolean): boolean {
  const navigation = useNavigation<StackNavigationProp<Record<string, object | undefined>>>();
  const [isReleased, setIsReleased] = useState(false);

  useEffect(() => {
    if (isReleased) return undefined;
    const release = () => setIsReleased(true);
    const timer = setTimeout(release, HOLD_MS);
    const stopListening = navigation.addListener('transitionEnd', ({ data }) => {
      if (!data.closing) release();
    });
    return () => {
      clearTimeout(timer);
      stopListening();
    };
  }, [navigation, isReleased]);

  return startPlaying && (isReleased || !isHeld);
}
