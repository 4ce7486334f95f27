/*
 * Starts the media controls service on mount and draws nothing; a failed start goes to the error
 * tracker, not to React.
 */
import { useEffect } from 'react';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';
import { mediaControlsService } from './mediaControlsService';

export function MediaControlsInitializer() {
  useEffect(() => {
    mediaControlsService
      .initialize()
      .catch((error) =>
        ErrorTracker.logError(error, { context: { component: 'MediaControlsInitializer', step: 'initialize' } }),
      );
  }, []);
  return null;
}
