import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAppAvailabilityStore } from '@/core/stores/appAvailabilityStore';
import { screen } from '@/platform/screen';
import { useObservable } from '@/platform/useObservable';
import { bandColor, ToastMessage } from './ToastMessage';
import { useToastStore } from './useToastStore';

/** Whether start-up is over, well or badly: a failed one never records its time but takes its overlay away. */
function useIsPastStartup(): boolean {
  const isDone = useAppAvailabilityStore((state) => state.hasStartedUp !== 0 || !state.isGathering);
  const [wasDone, setWasDone] = useState(isDone);
  useEffect(() => {
    if (isDone) setWasDone(true);
  }, [isDone]);
  return isDone || wasDone;
}

/** Draws the queued toasts over the whole app, the newest at the bottom edge. */
export function ToasterProvider() {
  const isPastStartup = useIsPastStartup();
  const queue = useToastStore((state) => state.queue);
  const details = useToastStore((state) => state.details);
  const { insets } = useObservable(screen);
  if (!isPastStartup || queue.length === 0) return null;
  const lowest = details[queue.at(-1) ?? ''];
  return (
    <View style={styles.container} pointerEvents="box-none" testID="ToasterProvider">
      {queue.map((id) => {
        const toast = details[id];
        return toast && <ToastMessage key={toast.serial} details={toast} />;
      })}
      {/* Keeps the lowest clear of the system's buttons; a part of its own, as toasts come and go above it. */}
      {lowest && <View style={{ height: insets.bottom, backgroundColor: bandColor(lowest) }} />}
    </View>
  );
}

const styles = StyleSheet.create({
  container: {
    position: 'absolute',
    bottom: 0,
    left: 0,
    right: 0,
    zIndex: 999,
    // Toasts are measured beside the screen.
    overflow: 'hidden',
  },
});
