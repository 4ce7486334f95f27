import type { ReactNode, RefObject } from 'react';
import type { PlaylistItem } from '../playlistItem';

export interface YoutubePlayerProps {
  readonly currentMedia: PlaylistItem;
  readonly isPaused: boolean;
  readonly seekFunctionRef: RefObject<((seconds: number) => void) | null>;
}

// not built yet: talks that only YouTube has; their frame stays empty.
export const YoutubePlayer = (_: YoutubePlayerProps): ReactNode => null;
