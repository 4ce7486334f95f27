// The order matters: the clock before anything that takes time, random numbers and the build's globals before the code
// that uses them while it loads.
import '@/analytics/timing/startColdClock';
import './randomSource';
import '@/core/globals';
// Runs while the app loads, also when the system starts it for a background task alone and draws nothing.
import './App';
import './BackgroundTasksManager';
import './OrientationProvider';

import { registerRootComponent } from 'expo';
import { homeColdPhases } from '@/analytics/timing/homeColdPhases';
import { Root } from './Root';

homeColdPhases.mark('index_imports_finished');

registerRootComponent(Root);
