import { recordCall } from '../testConsole';
import type { Haptics } from './types';

export const haptics: Haptics = {
  impact: (strength) => recordCall('haptics', 'impact', [strength]),
  selection: () => recordCall('haptics', 'selection'),
};
