// The app's first import: what is loaded after it counts as part of the cold start.
import { homeColdPhases } from './homeColdPhases';
import { homeEntryTiming } from './homeEntryTiming';

homeColdPhases.start(homeEntryTiming.startColdAtCurrentJsClock());
