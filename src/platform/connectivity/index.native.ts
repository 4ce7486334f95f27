/*
 * Reduces NetInfo's states to the app's own shape and puts them into one source. Events and
 * `refresh` both write there, so `current` gives the latest of either.
 */
import NetInfo, { type NetInfoState } from '@react-native-community/netinfo';
import { createSource } from '../observable';
import type { Connectivity, ConnectivityFacility } from './types';

/**
 * `details` may be null, as without a connection; the connection then counts as not expensive.
 */
function read(state: NetInfoState): Connectivity {
  return {
    ...(state.type === 'cellular' && { cellularGeneration: state.details.cellularGeneration }),
    isConnected: state.isConnected,
    type: `${state.type}`,
    isExpensive: state.details?.isConnectionExpensive ?? false,
  };
}

const source = createSource<Connectivity>({ isConnected: null, type: 'unknown', isExpensive: false });
// Calls back with the present state first.
NetInfo.addEventListener((state) => source.set(read(state)));

export const connectivity: ConnectivityFacility = {
  ...source,
  async refresh() {
    source.set(read(await NetInfo.refresh()));
    return source.current();
  },
};
