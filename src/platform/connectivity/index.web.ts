import { createSource } from '../observable';
import { page } from '../page';
import { addSwitch } from '../testConsole';
import type { Connectivity, ConnectivityFacility } from './types';

/** Not every browser tells the kind of its connection. */
type Connection = EventTarget & { readonly type?: string };
const connection = (page?.navigator as { connection?: Connection } | undefined)?.connection;

function read(): Connectivity {
  if (page && !page.navigator.onLine) return { isConnected: false, type: 'none', isExpensive: false };
  const type = connection?.type;
  const isCellular = type === 'cellular';
  return { isConnected: true, type: isCellular || type === 'ethernet' ? type : 'wifi', isExpensive: isCellular };
}

const source = createSource<Connectivity>({ isConnected: null, type: 'unknown', isExpensive: false });
const update = () => source.set(read());
// A device answers only after the app has asked; callers have to bear the time of not knowing.
setTimeout(() => {
  if (source.current().isConnected === null) update();
});
page?.addEventListener('online', update);
page?.addEventListener('offline', update);
connection?.addEventListener('change', update);

interface Setting {
  readonly isConnected: boolean | null;
  readonly type?: Connectivity['type'];
  readonly expensive?: boolean;
}
addSwitch('setConnectivity', (setting: Setting) => {
  const { isConnected, type = isConnected ? 'wifi' : 'none', expensive = type === 'cellular' } = setting;
  source.set({ isConnected, type, isExpensive: expensive });
});

export const connectivity: ConnectivityFacility = source;
