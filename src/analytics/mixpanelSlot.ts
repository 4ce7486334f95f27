import type { MixpanelClient, PropertySet } from '@/platform/mixpanel/types';

export type { PropertySet };

let client: MixpanelClient | undefined;
let fix = (properties: PropertySet): PropertySet => properties;

export function setMixpanel(given: MixpanelClient): void {
  client = given;
}

/** Adds to each property set of helpers and people what every one of them carries. */
export function setCustomPropertyFixer(fixer: (properties: PropertySet) => PropertySet): void {
  fix = fixer;
}

export function requireMixpanel(): MixpanelClient {
  if (client) return client;
  console.error('Mixpanel not set!');
  throw new Error('Mixpanel not set!');
}

/** What is sent for these properties. An absent value is left out; a null stays, it says that there is none. */
export function mixpanelPropertyFixer(properties: PropertySet): PropertySet {
  return Object.fromEntries(Object.entries(fix(properties)).filter(([, value]) => value !== undefined));
}
