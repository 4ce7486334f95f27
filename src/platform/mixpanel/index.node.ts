import type { CreateMixpanel } from './types';

/** Without a device there is nobody to follow: super properties live in memory, and everything else is dropped. */
export const createMixpanel: CreateMixpanel = (settings) => {
  let superProperties = settings.superProperties;
  const drop = () => Promise.resolve();
  return {
    track: drop,
    registerSuperProperties: async (properties) => {
      superProperties = { ...superProperties, ...properties };
    },
    unregisterSuperProperty: async (name) => {
      const { [name]: _, ...rest } = superProperties;
      superProperties = rest;
    },
    getSuperProperties: async () => superProperties,
    identify: drop,
    getDistinctId: async () => '',
    getDeviceId: async () => '',
    flush: drop,
    people: { set: drop, union: drop, remove: drop },
  };
};
