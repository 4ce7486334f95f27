import type { ReactNode } from 'react';
import type { PlayerControls } from './playerControls';

// not built yet: the controls over the picture.
export const MediaPlayerAdapterHLSControlsPlayback = (_: PlayerControls): ReactNode => null;
