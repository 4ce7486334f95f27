import { useRuntimeStore } from '@/core/stores/runtimeStore';

// not built yet: the developer's switch that has every connection count as an expensive one.
/** What a download asks of the connection before it begins. */
export function useNetwork(): { readonly isConnected: boolean | undefined; readonly isConnectionExpensive: boolean } {
  const isConnected = useRuntimeStore((state) => state.isConnected);
  const isConnectionExpensive = useRuntimeStore((state) => state.isConnectionExpensive);
  return { isConnected, isConnectionExpensive };
}
