import {
  LEGACY_MOTOPICATORS_SAILTHRU_VARS_BY_IDS,
  SAILTHRU_SUPERTOPICS,
  SAILTHRU_SUPERTOPICS_LEGACY_MAPPING,
} from '@/core/topics';

/** The name behind a topic's or motivator's old number; names pass unchanged. */
export function parseLegacyMotopicator(value: string | number): string | undefined {
  return typeof value === 'string' ? value : LEGACY_MOTOPICATORS_SAILTHRU_VARS_BY_IDS[value];
}

const replacements = new Map<string | undefined, string>(Object.entries(SAILTHRU_SUPERTOPICS_LEGACY_MAPPING));

/** Old names become the topics that took their place; each topic stays once, at its first position. */
export function mapLegacyMotopicatorToSupertopic<T extends string | undefined>(names: readonly T[]): (T | string)[] {
  return [...new Set(names.map((name) => replacements.get(name) ?? name))];
}

/** The marketing profile's variables for the chosen topics. */
export function updateTopics(topics: readonly string[]): Readonly<Record<string, string | boolean>> {
  return {
    supertopics: topics.join(','),
    ...SAILTHRU_SUPERTOPICS,
    ...Object.fromEntries(topics.map((topic) => [topic, true])),
  };
}

/** Today where the device is, as "2026-03-05". */
export function getOptinDate(): string {
  const today = new Date();
  const twoDigits = (part: number) => String(part).padStart(2, '0');
  return [today.getFullYear(), twoDigits(today.getMonth() + 1), twoDigits(today.getDate())].join('-');
}
