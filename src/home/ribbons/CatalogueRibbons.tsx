import { startTransition, useEffect, useState } from 'react';
import { isRibbonShown } from '@/homeContent/visibleHome';
import { useObservable } from '@/platform/useObservable';
import { SeparateParts } from '@/ui/ErrorBoundary';
import { splashIsOver } from '@/ui/splashIsOver';
import type { FrozenHomeData } from '../useFrozenHomeData';
import { Ribbon, type SelectVideo } from './Ribbon';

interface Props {
  readonly home: Pick<FrozenHomeData, 'otherRibbons' | 'ribbonContents'>;
  readonly onSelectVideo: SelectVideo;
}

const NO_TALKS = [] as const;

/**
 * The catalogue's own ribbons, far below the first screen. They come one after the other once the splash is gone, so that
 * home answers the finger from its first moment on.
 */
export function CatalogueRibbons({ home, onSelectVideo }: Props) {
  const ribbons = home.otherRibbons.filter(isRibbonShown);
  const isSplashOver = useObservable(splashIsOver);
  const [count, setCount] = useState(0);
  const hasMore = isSplashOver && count < ribbons.length;
  useEffect(() => {
    if (hasMore) startTransition(() => setCount(count + 1));
  }, [hasMore, count]);
  return (
    <SeparateParts>
      {ribbons.slice(0, count).map((ribbon, index) => (
        <Ribbon
          // biome-ignore lint/suspicious/noArrayIndexKey: the catalogue may name a ribbon twice.
          key={`${ribbon.id}_${index}`}
          ribbon={ribbon}
          contents={home.ribbonContents[ribbon.id] ?? NO_TALKS}
          onPress={onSelectVideo}
        />
      ))}
    </SeparateParts>
  );
}
