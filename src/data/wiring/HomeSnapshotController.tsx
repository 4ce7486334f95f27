import { useRuntimeStore } from '@/core/stores/runtimeStore';
import { useLiveStoreSync } from './useLiveStoreSync';

// not built yet: keeps the home screen's data prepared. Until then it runs the content sync alone.
export function HomeSnapshotController() {
  const isConnected = useRuntimeStore((state) => state.isConnected);
  useLiveStoreSync(true, undefined, isConnected);
  return null;
}
