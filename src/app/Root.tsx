import { lazy, Suspense } from 'react';
import { overrideOf } from '@/platform/testConsole';
import { App } from './App';

const Gallery = lazy(() => import('@/app/gallery/Gallery'));

/** Developers see the shared kit in place of the app at /app?gallery; a production build always shows the app. */
const isGallery = overrideOf('gallery') !== undefined;

export function Root() {
  if (!isGallery) return <App />;
  return (
    <Suspense>
      <Gallery />
    </Suspense>
  );
}
