import type { Observable } from '@/platform/observable';

/** A value that a room above this one owns. `app/` connects the real source when it loads, before anything is drawn. */
export interface Connection<T> extends Observable<T> {
  connect(source: Observable<T>): void;
}

function createConnection<T>(fallback: T): Connection<T> {
  let source: Observable<T> = { current: () => fallback, subscribe: () => () => {} };
  return {
    connect(next) {
      source = next;
    },
    current: () => source.current(),
    subscribe: (listener) => source.subscribe(listener),
  };
}

/** The user's theme setting. */
export const appThemeConnection = createConnection<AppTheme>('dark');

/** Whether the media player holds a playlist. */
export const hasPlaylistConnection = createConnection(false);

export type AppTheme = 'dark' | 'light';
