import { recordCall } from '../testConsole';
import type { SystemBars } from './types';

export const systemBars: SystemBars = {
  setStatusBar: (look) => recordCall('systemBars', 'setStatusBar', [look]),
  setNavigationBar: async (look) => recordCall('systemBars', 'setNavigationBar', [look]),
};
