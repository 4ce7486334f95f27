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
/** What a test has set holds against questions, until the browser tells of a change. */
let isOverridden = false;
const follow = () => {
  isOverridden = false;
  update();
};
// A device answers only after the app has asked; callers have to bear the time of not knowing.
setTimeout(() => {
  if (source.current().isConnected === null) update();
});
page?.addEventListener('online', follow);
page?.addEventListener('offline', follow);
connection?.addEventListener('change', follow);

interface Setting {
  readonly isConnected: boolean | null;
  readonly type?: Connectivity['type'];
  readonly expensive?: boolean;
}
addSwitch('setConnectivity', (setting: Setting) => {
  const { isConnected, type = isConnected ? 'wifi' : 'none', expensive = type === 'cellular' } = setting;
  isOverridden = true;
  source.set({ isConnected, type, isExpensive: expensive });
});

export const connectivity: ConnectivityFacility = {
  ...source,
  async refresh() {
    if (!isOverridden) update();
    return source.current();
  },
};
