import { requireOptionalNativeModule } from 'expo';
import type { Marketing } from './types';

/**
 * The service's SDK comes with no package. The native project has to bring a module of this name that has the functions
 * of `Marketing` and starts the SDK's engine with the project's key. Without it the SDK counts as not started.
 */
const module = requireOptionalNativeModule<Marketing>('Marketing');

const notStarted = () => Promise.reject(new Error('startEngine was not called: this build has no marketing SDK'));

export const marketing: Marketing = module ?? {
  getProfileVariables: notStarted,
  setProfileVariables: notStarted,
  setUserId: notStarted,
  setUserEmail: notStarted,
  logRegistrationEvent: notStarted,
  trackPageview: notStarted,
  getDeviceId: notStarted,
};
