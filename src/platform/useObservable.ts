import { useSyncExternalStore } from 'react';
import type { Observable } from './observable';

/** The present value of something the device changes; draws anew at each change. */
export function useObservable<T>(observable: Observable<T>): T {
  return useSyncExternalStore(observable.subscribe, observable.current, observable.current);
}
