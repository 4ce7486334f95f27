import { mixpanelDateConverter } from './dateConverter';
import { detached } from './guarded';
import { mixpanelPropertyFixer, type PropertySet, requireMixpanel } from './mixpanelSlot';

// What is kept of the person rather than of an event. None of these ever fails.

/** These lists only grow: what somebody once looked for stays known. */
const GROWING_LISTS = ['content_discovery_search_term_s', 'content_discovery_topic_s'] as const;

async function setPeople(properties: PropertySet): Promise<void> {
  const { people } = requireMixpanel();
  const isGrowing = (name: string) => (GROWING_LISTS as readonly string[]).includes(name);
  const calls = [people.set(Object.fromEntries(Object.entries(properties).filter(([name]) => !isGrowing(name))))];
  for (const name of GROWING_LISTS.filter((list) => list in properties)) {
    const given = properties[name];
    for (const value of Array.isArray(given) ? given : [given]) calls.push(people.union(name, [value]));
  }
  await Promise.all(calls);
}

export const mixpanelPeopleSet = (properties: PropertySet): Promise<void> =>
  detached('Analytics.mixpanelPeopleSet', () => setPeople(properties));

export const setUserProperties = (properties: PropertySet): Promise<void> =>
  detached('Analytics.setUserProperties', () => {
    const dated = {
      ...properties,
      next_billing_date: mixpanelDateConverter(properties.next_billing_date),
      vyk_member_join_date: mixpanelDateConverter(properties.vyk_member_join_date),
    };
    return setPeople(mixpanelPropertyFixer(dated));
  });

/** On which channels the person hears from us. "ADD" adds the channels, anything else removes them. */
export const mixpanelSetReachableBy = (channels: string | readonly string[], operation: string): Promise<void> =>
  detached('Analytics.reachableBy', () => {
    const { people } = requireMixpanel();
    if (operation === 'ADD') return people.union('reachable_by', typeof channels === 'string' ? [channels] : channels);
    return people.remove('reachable_by', channels);
  });
