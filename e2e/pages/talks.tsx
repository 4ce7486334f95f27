import { AppRegistry, ScrollView, Text } from 'react-native';
import { create } from 'zustand';
import { DatabaseProvider } from '@/app/DatabaseProvider';
import { NetworkProvider } from '@/app/NetworkProvider';
import { QueryClientProvider } from '@/data/queries/client';
import { useDatabaseQuery } from '@/data/queries/useDatabaseQuery';
import { findVideosWithFilters, type VideoRecord } from '@/data/queries/videos';
import { useVideoTranslation } from '@/data/wiring/videoTranslations';
import { useAppLocale } from '@/i18n/LocaleProvider';
import { setLocaleNeighbours } from '@/i18n/neighbours';
import { sqlite } from '@/platform/sqlite';

const CARDS = 120;

const settings = create(() => ({ appLocale: 'en' }));
setLocaleNeighbours({ settings, registerSuperProperties: () => {}, closePlayers: () => {} });

const tools = {
  /** How often the list was read from the database. */
  reads: 0,
  choose: (appLocale: string) => settings.setState({ appLocale }),
  /** Asks the app's database. */
  ask: async (sql: string) => (await sqlite.open('vyk_livestore.db')).all(sql),
};
declare global {
  interface Window {
    talks: typeof tools;
  }
}
window.talks = tools;

function Card({ talk }: { readonly talk: VideoRecord }) {
  const { data } = useVideoTranslation(talk.id, useAppLocale());
  return <Text role="listitem">{data?.title ?? talk.title}</Text>;
}

/** The newest talks with the whole of the app's data below them. */
function Talks() {
  const { data = [] } = useDatabaseQuery(['talks'], async (database) => {
    tools.reads++;
    return (await findVideosWithFilters(database)).slice(0, CARDS);
  });
  return (
    <ScrollView>
      {data.map((talk) => (
        <Card key={talk.id} talk={talk} />
      ))}
    </ScrollView>
  );
}

AppRegistry.registerComponent('talks', () => () => (
  <QueryClientProvider>
    <DatabaseProvider>
      <NetworkProvider />
      <Talks />
    </DatabaseProvider>
  </QueryClientProvider>
));
AppRegistry.runApplication('talks', { rootTag: document.getElementById('root') });
