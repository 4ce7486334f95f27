import { createContext, type ReactNode, use, useMemo, useState } from 'react';
import { useUserStore } from '@/account/stores/user';
import { useAppAvailabilityStore } from '@/core/stores/appAvailabilityStore';
import type { PendingDeepLinkEvent, SetPendingEvent } from './pendingLink';

interface DeepLinks {
  readonly pendingEvent: PendingDeepLinkEvent | null;
  /** A new link takes the place of the one that waits. */
  readonly setPendingEvent: SetPendingEvent;
}

const DeepLinksContext = createContext<DeepLinks | undefined>(undefined);

/** Keeps the link that waits until somebody has entered the app, whoever brought it. */
export function DeepLinkProvider({ children }: { readonly children: ReactNode }) {
  const [pendingEvent, setPendingEvent] = useState<PendingDeepLinkEvent | null>(null);
  const value = useMemo(() => ({ pendingEvent, setPendingEvent }), [pendingEvent]);
  return <DeepLinksContext value={value}>{children}</DeepLinksContext>;
}

export function useDeepLinks(): DeepLinks {
  const links = use(DeepLinksContext);
  if (!links) throw new Error('useDeepLinks must be used within a DeepLinkProvider');
  return links;
}

/** When somebody entered the app; 0 while nobody has. */
export const useIsInside = (): number => useAppAvailabilityStore((state) => state.isInside);
export const useUserProfile = () => useUserStore((state) => state.profile);
