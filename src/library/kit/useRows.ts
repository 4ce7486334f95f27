import { useEffect, useState } from 'react';

interface Reading<T> {
  /** Keep it the same while the same is to be read; null for nothing. */
  readonly read: ((showMeanwhile: (known: readonly T[]) => void) => Promise<readonly T[]>) | null;
  readonly onFailure: (error: unknown) => void;
  readonly setBusy: (isBusy: boolean) => void;
}

/**
 * The records behind a list of ids. The previous ones stay until the new ones are there, or those that can be had at once;
 * a failure leaves none.
 */
export function useRows<T>({ read, onFailure, setBusy }: Reading<T>) {
  const [rows, setRows] = useState<readonly T[]>([]);
  const [hasRead, setHasRead] = useState(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: whoever reports a failure may be made anew at each drawing
  useEffect(() => {
    let isCurrent = true;
    const showRows = (found: readonly T[]) => {
      if (!isCurrent) return;
      setRows(found);
      if (read) setHasRead(true);
    };
    const settle = (found: readonly T[]) => {
      showRows(found);
      if (isCurrent) setBusy(false);
    };
    setBusy(read !== null);
    if (!read) settle([]);
    else {
      read((known) => known.length > 0 && showRows(known)).then(settle, (error) => {
        if (isCurrent) onFailure(error);
        settle([]);
      });
    }
    return () => {
      isCurrent = false;
    };
  }, [read]);
  return { rows, setRows, hasRead };
}
