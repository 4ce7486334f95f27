/*
 * Turns a topic id into the text on its pill, translated where a text key exists, and lets long
 * names break after a slash.
 */
import { SAILTHRU_SUPERTOPICS_LABELS } from '@/core/topics';
import { breakableAfter } from '@/i18n/breakableAfter';
import { t } from '@/i18n/t';
import type { TextKey } from '@/i18n/textKeys';

const TEXTS: Readonly<Record<string, TextKey>> = {
  supertopic_art_and_design: 'topics.artAndDesign',
  supertopic_business: 'topics.business',
  supertopic_climate_change: 'topics.climateChange',
  supertopic_society_and_culture: 'topics.societyAndCulture',
  supertopic_education: 'topics.education',
  supertopic_health: 'topics.health',
  supertopic_music_and_performance: 'topics.musicAndPerformance',
  supertopic_nature: 'topics.nature',
  supertopic_personal_growth: 'topics.personalGrowth',
  supertopic_psychology: 'topics.psychology',
  supertopic_science: 'topics.science',
  supertopic_technology: 'topics.technology',
  supertopic_surprise_me: 'topics.surpriseMe',
};

/** The topic's name in the reader's language, else in English. */
export function getSupertopicLabel(id: string): string | undefined {
  const label = (SAILTHRU_SUPERTOPICS_LABELS as Readonly<Record<string, string>>)[id];
  // An id without a key shows its plain label. An id unknown to both tables gives undefined, which
  // the last line passes through without calling breakableAfter.
  const text = TEXTS[id];
  const shown = text ? t(text, undefined, label) : label;
  return shown && breakableAfter('/', shown);
}
