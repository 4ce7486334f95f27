// The order matters: the clock before anything that takes time, random numbers and the build's globals before the code
// that uses them while it loads.
import '@/analytics/timing/startColdClock';
import './randomSource';
import '@/core/globals';

import { registerRootComponent } from 'expo';
import { homeColdPhases } from '@/analytics/timing/homeColdPhases';
import { Root } from './Root';

homeColdPhases.mark('index_imports_finished');

registerRootComponent(Root);
