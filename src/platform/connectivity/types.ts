import type { Observable } from '../observable';

export interface Connectivity {
  /** null until the device has told. */
  readonly isConnected: boolean | null;
  readonly type: 'unknown' | 'none' | 'wifi' | 'cellular' | 'ethernet' | 'other';
  /** A metered connection. */
  readonly isExpensive: boolean;
}

export type ConnectivityFacility = Observable<Connectivity>;
