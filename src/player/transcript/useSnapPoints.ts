import { useMemo } from 'react';
import { useNavHeights } from '@/ui/navigation/navDimensions';
import { useVideoSession } from '../videoPlayerContext';
import { chooseSnapPoints } from './snapPoints';

/** The heights at which the transcript rests as the device is held now. */
export function useSnapPoints(): readonly number[] {
  const dimensions = useNavHeights();
  const isPlaying = useVideoSession(({ source }) => Boolean(source));
  return useMemo(() => chooseSnapPoints(dimensions, isPlaying), [dimensions, isPlaying]);
}
