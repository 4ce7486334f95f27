import type { Observable } from '../observable';

export interface Connectivity {
  /** null until the device has told. */
  readonly isConnected: boolean | null;
  readonly type: 'unknown' | 'none' | 'wifi' | 'cellular' | 'bluetooth' | 'ethernet' | 'wimax' | 'vpn' | 'other';
  /** A metered connection. */
  readonly isExpensive: boolean;
  /** For example "4g"; only of a cellular connection, and only where the device tells. */
  readonly cellularGeneration?: string | null;
}

export interface ConnectivityFacility extends Observable<Connectivity> {
  /** Asks the device anew: some miss to tell of a reconnection. */
  refresh(): Promise<Connectivity>;
}
