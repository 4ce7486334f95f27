import { useIsFocused } from '@react-navigation/native';
import { useState } from 'react';

/**
 * What a page shows for as long as somebody looks at it: another value would move things under their finger, so it waits
 * until they come back. The first one that says something is shown at once.
 */
export function useHeldInSight<T>(value: T, isEmpty: (value: T) => boolean): T {
  const isFocused = useIsFocused();
  const [sight, setSight] = useState({ isFocused, value });
  const isBack = isFocused && !sight.isFocused;
  const held = isBack || isEmpty(sight.value) ? value : sight.value;
  if (held !== sight.value || isFocused !== sight.isFocused) setSight({ isFocused, value: held });
  return held;
}
