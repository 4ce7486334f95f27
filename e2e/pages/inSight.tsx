import { NavigationContext } from '@react-navigation/native';
import { type ReactNode, useState } from 'react';
import { AppRegistry, Text, View } from 'react-native';
import { QueryClientProvider } from '@/data/queries/client';
import { useServiceQuery } from '@/data/queries/useServiceQuery';
import { KeptRoom } from '@/ui/KeptRoom';
import { useHeldRows } from '@/ui/navigation/useHeldInSight';

type Row = { readonly id: string; readonly text: string };

/** What the test changes: the rows that a list has, what the service answers, what comes late. */
const world = { asked: 'all', rows: [] as readonly Row[], answer: undefined as string | undefined, late: '', tries: 0 };
const listeners = { focus: new Set<() => void>(), blur: new Set<() => void>() };
let isFocused = true;
const tools = {
  change: (_: Partial<typeof world>) => {},
  look(isLookedAt: boolean) {
    isFocused = isLookedAt;
    for (const listener of listeners[isLookedAt ? 'focus' : 'blur']) listener();
  },
  tries: () => world.tries,
};
declare global {
  interface Window {
    inSight: typeof tools;
  }
}
window.inSight = tools;

const navigation = {
  isFocused: () => isFocused,
  addListener(name: 'focus' | 'blur', listener: () => void) {
    listeners[name].add(listener);
    return () => listeners[name].delete(listener);
  },
};
const idOf = ({ id }: Row) => id;

function Page() {
  const [{ rows, asked, late }, setWorld] = useState(world);
  tools.change = (changed) => setWorld({ ...Object.assign(world, changed) });
  const held = useHeldRows(rows, idOf, asked);
  const { data, isFailed } = useServiceQuery(['service', 'answer'], async () => {
    world.tries += 1;
    if (world.answer === undefined) throw new Error('no answer');
    return world.answer;
  });
  return (
    <View>
      <Text testID="rows">{held.map(({ text }) => text).join(' ')}</Text>
      <Text testID="service">{data ?? (isFailed ? 'failed' : 'asking')}</Text>
      <KeptRoom usualHeight={40} isKnown={late !== ''}>
        {late.length > 1 && <Text>{late}</Text>}
      </KeptRoom>
      <Text testID="below">below</Text>
    </View>
  );
}

function Navigation({ children }: { readonly children: ReactNode }) {
  return <NavigationContext.Provider value={navigation as never}>{children}</NavigationContext.Provider>;
}

AppRegistry.registerComponent('inSight', () => () => (
  <QueryClientProvider>
    <Navigation>
      <Page />
    </Navigation>
  </QueryClientProvider>
));
AppRegistry.runApplication('inSight', { rootTag: document.getElementById('root') });
