import { useMemo } from 'react';
import { useNavHeights } from '@/ui/navigation/navDimensions';
import { chooseSnapPoints } from './snapPoints';

/** The heights at which the transcript rests as the device is held now. */
export function useSnapPoints(): readonly number[] {
  const dimensions = useNavHeights();
  return useMemo(() => chooseSnapPoints(dimensions), [dimensions]);
}
