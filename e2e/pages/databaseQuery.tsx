import { type ReactNode, useState } from 'react';
import { AppRegistry, Text } from 'react-native';
import type { LiveStoreDatabase } from '@/data/database/schema';
import { QueryClientProvider, queryClient } from '@/data/queries/client';
import { DatabaseProvider, isDatabaseQuery, useDatabaseQuery } from '@/data/queries/useDatabaseQuery';

const loads: Record<string, number> = {};
const tools = { loads, open: () => {}, queryClient, isDatabaseQuery };
declare global {
  interface Window {
    queries: typeof tools;
  }
}
window.queries = tools;

function Answer({ name, enabled }: { readonly name: string; readonly enabled?: boolean }) {
  const read = async (database: LiveStoreDatabase) => {
    loads[name] = (loads[name] ?? 0) + 1;
    return `${database} ${loads[name]}`;
  };
  const { data, isLoading, error, refetch } = useDatabaseQuery([name], read, { enabled, meta: { source: 'mine' } });
  const shown = data ?? error?.message ?? (isLoading ? 'loading' : 'idle');
  return <Text onPress={() => refetch()}>{`${name}: ${shown}`}</Text>;
}

function Database({ children }: { readonly children: ReactNode }) {
  const [database, setDatabase] = useState<LiveStoreDatabase | null>(null);
  tools.open = () => setDatabase('answer' as unknown as LiveStoreDatabase);
  return <DatabaseProvider database={database}>{children}</DatabaseProvider>;
}

AppRegistry.registerComponent('queries', () => () => (
  <QueryClientProvider>
    <Database>
      <Answer name="talks" />
      <Answer name="talks" />
      <Answer name="off" enabled={false} />
    </Database>
  </QueryClientProvider>
));
AppRegistry.runApplication('queries', { rootTag: document.getElementById('root') });
