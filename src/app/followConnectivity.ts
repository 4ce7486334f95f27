import type { NetworkState } from '@/core/stores/runtimeStore';
import type { Connectivity, ConnectivityFacility } from '@/platform/connectivity/types';

const RECHECK_STEP_MS = 150;
const MAX_RECHECK_MS = 1_500;

const toNetworkState = ({ isConnected, type, isExpensive, cellularGeneration }: Connectivity): NetworkState => ({
  isConnected,
  isConnectionExpensive: type === 'cellular' || isExpensive,
  networkType: type,
  cellularGeneration,
});

const isSame = (a: Connectivity, b: Connectivity): boolean =>
  a.isConnected === b.isConnected &&
  a.type === b.type &&
  a.isExpensive === b.isExpensive &&
  a.cellularGeneration === b.cellularGeneration;

/**
 * Hands every change of the connection on. While offline it asks the device again and again, since some devices miss
 * to tell of a reconnection. Returns the way to stop.
 */
export function followConnectivity(device: ConnectivityFacility, apply: (network: NetworkState) => void): () => void {
  let last: Connectivity | undefined;
  let recheck: ReturnType<typeof setTimeout> | undefined;
  let rechecks = 0; // never starts over: a flaky connection is asked calmly from then on
  let isStopped = false;

  function handle(report: Connectivity): void {
    if (isStopped) return;
    if (!last || !isSame(report, last)) {
      last = report;
      clearTimeout(recheck);
      recheck = undefined;
      apply(toNetworkState(report));
    }
    if (report.isConnected || recheck) return;
    rechecks += 1;
    recheck = setTimeout(ask, Math.min(RECHECK_STEP_MS * rechecks, MAX_RECHECK_MS));
  }

  async function ask(): Promise<void> {
    recheck = undefined;
    handle(await device.refresh().catch(() => device.current()));
  }

  const unsubscribe = device.subscribe(handle);
  handle(device.current());
  return () => {
    isStopped = true;
    clearTimeout(recheck);
    unsubscribe();
  };
}
