import { type ReactNode, useState } from 'react';
import { DatabaseProvider } from '@/app/DatabaseProvider';
import { QueryClientProvider } from '@/data/queries/client';
import { useDatabaseQuery } from '@/data/queries/useDatabaseQuery';
import { findAllVideos, type VideoRecord } from '@/data/queries/videos';
import { LoadingIndicator } from '@/ui/form/LoadingIndicator';

interface Props {
  readonly children: (talks: readonly VideoRecord[]) => ReactNode;
}

/** Opens the catalogue and draws with the talks in it. */
export function Talks({ children }: Props) {
  return (
    <QueryClientProvider>
      <DatabaseProvider>
        <Loaded>{children}</Loaded>
      </DatabaseProvider>
    </QueryClientProvider>
  );
}

function Loaded({ children }: Props) {
  const { data } = useDatabaseQuery(['gallery', 'talks'], findAllVideos);
  // The content sync brings new talks meanwhile, which would move all others while someone looks at them.
  const [talks, setTalks] = useState<readonly VideoRecord[]>();
  if (data && !talks) setTalks(data);
  return talks ? children(talks) : <LoadingIndicator />;
}
