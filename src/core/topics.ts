/** The topics of a marketing profile, and the two older sets of keys that still arrive with earlier profiles. */

/** The English labels, shown when a translated one is missing. Lists of topics follow this order. */
export const SAILTHRU_SUPERTOPICS_LABELS = {
  supertopic_art_and_design: 'Art & Design',
  supertopic_business: 'Business',
  supertopic_climate_change: 'Climate Change',
  supertopic_society_and_culture: 'Society & Culture',
  supertopic_education: 'Education',
  supertopic_health: 'Health',
  supertopic_music_and_performance: 'Music/Performance',
  supertopic_nature: 'Nature',
  supertopic_personal_growth: 'Personal Growth',
  supertopic_psychology: 'Psychology',
  supertopic_science: 'Science',
  supertopic_technology: 'Technology',
  supertopic_surprise_me: 'Surprise Me',
} as const;
/**
 * Derived from the labels, so a key added there joins this type and the all-false starting profile
 * without further edits. Removing one that an older key still maps to fails the `satisfies` check
 * on the mapping below.
 */
export type Supertopic = keyof typeof SAILTHRU_SUPERTOPICS_LABELS;

/**
 * Turns a list such as ['a', 'b'] into { a: false, b: false }, in the order of the list. The cast
 * is needed because `Object.fromEntries` forgets which keys went in. The result is read-only to
 * the compiler alone and not frozen, and each exported result is one object shared by its
 * importers, so copy it before setting a topic to true.
 */
const allFalse = <K extends string>(keys: readonly K[]) =>
  Object.fromEntries(keys.map((key) => [key, false])) as Readonly<Record<K, false>>;

/** The profile to start from: nothing chosen. */
export const SAILTHRU_SUPERTOPICS = allFalse(Object.keys(SAILTHRU_SUPERTOPICS_LABELS) as Supertopic[]);

/** Each older key with the topic that took its place. */
export const SAILTHRU_SUPERTOPICS_LEGACY_MAPPING = {
  topics_activism: 'supertopic_society_and_culture',
  topics_business: 'supertopic_business',
  topics_child_development: 'supertopic_education',
  topics_collaboration: 'supertopic_personal_growth',
  topics_communication: 'supertopic_personal_growth',
  topics_community: 'supertopic_society_and_culture',
  topics_design: 'supertopic_art_and_design',
  topics_health: 'supertopic_health',
  topics_humanity: 'supertopic_society_and_culture',
  topics_identity: 'supertopic_society_and_culture',
  topics_innovation: 'supertopic_technology',
  topics_nature: 'supertopic_nature',
  topics_personal_growth: 'supertopic_personal_growth',
  topics_science: 'supertopic_science',
  topics_social_change: 'supertopic_society_and_culture',
  topics_society: 'supertopic_society_and_culture',
  topics_technology: 'supertopic_technology',
  topics_the_environment: 'supertopic_climate_change',
  topics_the_future: 'supertopic_technology',
  motivators_entertainment: 'supertopic_art_and_design',
  motivators_fresh_insights: 'supertopic_surprise_me',
  motivators_hope: 'supertopic_personal_growth',
  motivators_inspiration: 'supertopic_personal_growth',
  motivators_issues_that_matter: 'supertopic_society_and_culture',
  motivators_new_perspective: 'supertopic_surprise_me',
  motivators_professional_growth: 'supertopic_business',
  'motivators_self-improvement': 'supertopic_personal_growth',
  motivators_self_improvement: 'supertopic_personal_growth',
  motivators_the_future: 'supertopic_technology',
} as const satisfies Readonly<Record<string, Supertopic>>;
/**
 * Takes in both spellings of the self-improvement key, 29 keys in all. Several of them share a
 * topic: `topics_innovation` and `topics_the_future` both lead to `supertopic_technology`, so a
 * topic can't be turned back into one older key. No older key leads to `supertopic_psychology` or
 * `supertopic_music_and_performance`. The table of ids below may only name keys of this type,
 * while looking up an id that it lacks gives undefined at run time.
 */
export type LegacyMotopicator = keyof typeof SAILTHRU_SUPERTOPICS_LEGACY_MAPPING;

/** The hyphenated self-improvement key never had an id. */
export const LEGACY_MOTOPICATORS_SAILTHRU_VARS_BY_IDS: Readonly<Record<number, LegacyMotopicator>> = {
  92: 'topics_activism',
  18: 'topics_business',
  110: 'topics_child_development',
  46: 'topics_collaboration',
  86: 'topics_communication',
  87: 'topics_community',
  13: 'topics_design',
  59: 'topics_health',
  199: 'topics_humanity',
  246: 'topics_identity',
  53: 'topics_innovation',
  64: 'topics_nature',
  148: 'topics_personal_growth',
  8: 'topics_science',
  55: 'topics_social_change',
  232: 'topics_society',
  10: 'topics_technology',
  5: 'topics_the_environment',
  80: 'topics_the_future',
  1174: 'motivators_entertainment',
  1169: 'motivators_fresh_insights',
  1178: 'motivators_hope',
  1171: 'motivators_inspiration',
  1175: 'motivators_issues_that_matter',
  1170: 'motivators_new_perspective',
  1179: 'motivators_professional_growth',
  1172: 'motivators_self_improvement',
  1176: 'motivators_the_future',
};

/**
 * Built from the mapping and not from the ids, so the hyphenated key is present too: 29 entries
 * against 28 ids.
 */
export const LEGACY_MOTOPICATORS_SAILTHRU_VARS_VALUES = allFalse(
  Object.keys(SAILTHRU_SUPERTOPICS_LEGACY_MAPPING) as LegacyMotopicator[],
);
