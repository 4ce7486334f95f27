/** How somebody came upon a talk here, as analytics and the talk's page are told. */
import { Analytics } from '@/analytics/Analytics';
import type { SortOrder } from '@/data/queries/talkCatalogue';
import { type ActiveFilter, filterByType, pluckValues } from './filters/activeFilters';

/**
 * Topics stay a list because the user properties take them as one. They are held by label, not by
 * id.
 */
export interface Discovery {
  readonly query: string;
  readonly topics: readonly string[];
  /** Codes, like the next with a comma between them. */
  readonly languages: string;
  /**
   * The values of the chosen ranges, such as "180-360,360-720".
   */
  readonly durations: string;
}

/**
 * Each type is told by another field: topics by label, languages by original code, durations by
 * value. An empty choice gives an empty list or an empty text, which the functions below rely on
 * to leave it out.
 */
export function discoveryOf(filters: readonly ActiveFilter[], query: string): Discovery {
  return {
    query,
    topics: filterByType(filters, 'topics').map(({ label }) => label),
    languages: filterByType(filters, 'languages')
      .map(({ originalCode }) => originalCode)
      .join(','),
    durations: pluckValues(filterByType(filters, 'duration')).join(','),
  };
}

/** Begins with a semicolon where no topic was chosen; reports are read with it. */
export function discoveryContext({ query, topics, languages, durations }: Discovery): string {
  // The semicolons belong to the parts themselves, hence the join without a separator. Spanish
  // alone gives ";language:es", and a part that is an empty text vanishes.
  const parts = [
    topics.length > 0 ? `topics:${topics.join(',')}` : '',
    languages && `;language:${languages}`,
    durations && `;duration:${durations}`,
    query && `;query:${query}`,
  ].join('');
  return parts ? `Search: [${parts}]` : 'Discover';
}

/** Empty texts are left out. */
const given = <T extends Readonly<Record<string, string>>>(texts: T): Partial<T> =>
  Object.fromEntries(Object.entries(texts).filter(([, text]) => text !== '')) as Partial<T>;

/**
 * Sort order and topics are sent even when no topic is chosen, while empty durations and languages
 * are dropped.
 */
const propertiesOf = ({ topics, languages, durations }: Discovery, sortOrder: SortOrder) => ({
  sort_order: sortOrder,
  content_discovery_topic_s: topics,
  ...given({ content_discovery_duration: durations, languages_filter: languages }),
});

/**
 * The event carries the search words and the filters that were given. The user properties that
 * follow carry the sort order too, but not the words.
 */
export function reportDiscovery(discovery: Discovery, sortOrder: SortOrder): void {
  const { query, topics, languages, durations } = discovery;
  void Analytics.logVykTalkDiscoveryEvent(
    given({
      search_term: query,
      topics_filter: topics.join(','),
      languages_filter: languages,
      duration_filter: durations,
    }),
  );
  void Analytics.setUserProperties(propertiesOf(discovery, sortOrder));
}

export function reportTalkChoice(discovery: Discovery, sortOrder: SortOrder): void {
  const { query } = discovery;
  // Spreading an empty text adds nothing, so without a query the search term is left out of the
  // properties.
  void Analytics.setUserProperties({
    ...propertiesOf(discovery, sortOrder),
    ...(query && { content_discovery_search_term_s: [query] }),
  });
  // Logged for a talk from the archive as well, then with an empty text.
  void Analytics.logEvent('search_result_click', { search_string: query });
}
