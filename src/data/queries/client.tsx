import {
  focusManager,
  onlineManager,
  QueryClient,
  QueryClientProvider as TanstackProvider,
} from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { appState } from '@/platform/appState';
import type { AppState } from '@/platform/appState/types';
import { connectivity } from '@/platform/connectivity';
import type { Connectivity } from '@/platform/connectivity/types';

/** An entry that no screen shows is dropped after half an hour. */
export const COLLECTION_TIME_MS = 1_800_000;

/** The one cache of everything that screens read, from the database and from services. */
export const queryClient = new QueryClient({
  defaultOptions: {
    queries: {
      staleTime: 300_000,
      gcTime: COLLECTION_TIME_MS,
      retry: 1,
      refetchOnWindowFocus: false,
      refetchOnReconnect: true,
    },
  },
});

// The cache's own ways to learn of a reconnection, and of a return to the app, exist in browsers only.
onlineManager.setEventListener((setOnline) => {
  const tell = ({ isConnected }: Connectivity) => setOnline(isConnected !== false);
  tell(connectivity.current());
  return connectivity.subscribe(tell);
});

focusManager.setEventListener((setFocused) => {
  const tell = (state: AppState) => setFocused(state !== 'background');
  tell(appState.current());
  return appState.subscribe(tell);
});

export function QueryClientProvider({ children }: { readonly children: ReactNode }) {
  return <TanstackProvider client={queryClient}>{children}</TanstackProvider>;
}
