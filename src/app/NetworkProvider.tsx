/*
 * Runs the connectivity follower from mount to unmount, with the runtime store's setter as its
 * receiver, and draws nothing itself.
 */
import { useEffect } from 'react';
import { getRuntimeStore } from '@/core/stores/runtimeStore';
import { connectivity } from '@/platform/connectivity';
import { followConnectivity } from './followConnectivity';

/** Keeps the runtime store's network fields true. */
export function NetworkProvider(): null {
  useEffect(() => followConnectivity(connectivity, getRuntimeStore().setNetworkState), []);
  return null;
}

export default NetworkProvider;
