import { useIsFocused } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { ErrorTracker } from '@/core/errorTracker/ErrorTracker';

/** Leaves the screen's trace in the error tracker: that it was opened, and a span for as long as it has the focus. */
export function useErrorTrackerLogScreen(name: string | undefined): void {
  const [firstName] = useState(name);
  const isFocused = useIsFocused();

  useEffect(() => {
    if (firstName) ErrorTracker.logScreen(firstName);
  }, [firstName]);

  useEffect(() => {
    if (!firstName) return;
    if (!isFocused) {
      ErrorTracker.endView(firstName);
      return;
    }
    ErrorTracker.startView(firstName);
    return () => {
      ErrorTracker.endView(firstName);
    };
  }, [firstName, isFocused]);
}
