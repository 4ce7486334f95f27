/*
 * Turns the handwritten talks and the dubbed ones that the app knows into one list of the same
 * shape. Speakers are gathered first, because a talk may name someone who is described at another
 * talk. Subtitles, views and filming dates are drawn from seeds made of the talk's id, so adding
 * or moving a talk leaves the others as they were. `manyTalks` uses the same helpers for its own
 * talks.
 */
import { VOCARI_SEED_TALKS } from '@/data/dubbing/seedTalks';
import { chanceOf } from './chance';
import { LANGUAGES } from './languages';
import { DAY_MS, SHIPPED_AT, type Speaker, type Talk } from './talk';
import dubbed from './texts/dubbedTalks.json';
import written from './texts/talks.json';

interface WrittenTalk {
  readonly id: string;
  readonly title: string;
  readonly description: string;
  /** Empty for a talk of nobody in particular. */
  readonly speaker: string;
  /** A second speaker, who has a talk of their own. */
  readonly with?: string;
  /**
   * Needed together, and at one talk of the speaker at least: without both, the speaker is not
   * registered.
   */
  readonly role?: string;
  readonly bio?: string;
  readonly tags: readonly string[];
  readonly event: string;
  readonly duration: number;
  /** A date, or for the newest talks their age, so that there is always something from today. */
  readonly published?: string;
  /**
   * Counts only without `published` for the date, but its presence alone also marks the talk as
   * new since the export.
   */
  readonly daysAgo?: number;
  readonly language?: string;
  readonly dubs?: readonly string[];
  readonly kind?: string;
  readonly youtube?: string;
  readonly picture?: boolean;
  readonly graphqlOnly?: boolean;
  readonly withdrawn?: boolean;
  /**
   * The title at the time of the export, so that the diff has a changed talk to bring.
   */
  readonly was?: { readonly title: string };
}

const WRITTEN: readonly WrittenTalk[] = written;
const DUBBED: Readonly<Record<string, { role: string; bio: string; tags: readonly string[] }>> = dubbed;

/** The talks that people see: written by hand, and the dubbed ones that the app itself knows. */
export function sampleTalks(today: number): readonly Talk[] {
  const speakers = new Map<string, Speaker>();
  // Runs over all talks before any is built, so the order in the file does not matter. If a
  // speaker is described twice, the last one stands.
  for (const { speaker: name, role, bio } of WRITTEN) if (role && bio) speakers.set(name, { name, role, bio });
  return [...WRITTEN.map((talk) => writtenTalk(talk, speakers, today)), ...dubbedTalks(today)];
}

function writtenTalk(talk: WrittenTalk, speakers: ReadonlyMap<string, Speaker>, today: number): Talk {
  const { id, title, description, event, language = 'en', daysAgo } = talk;
  const chance = chanceOf(id);
  // Dated talks appear at 14:00 UTC. The others move along with today: `daysAgo` 3 means midnight
  // three days back, and neither field means today.
  const publishedMs = talk.published ? Date.parse(`${talk.published}T14:00:00Z`) : today - (daysAgo ?? 0) * DAY_MS;
  const stream = (code: string) => `https://media.vyk.example/${id}/${code}/manifest.m3u8`;
  const names = [talk.speaker, talk.with].filter((name) => name);
  // A name without a registered speaker still shows in the slug but adds nobody to `speakers`.
  // Subtitles take a dated talk's age at the export, so its languages stay the same from day to
  // day, while views use the age today and grow.
  return {
    id,
    slug: slugOf(`${names.join(' ')} ${title}`),
    title,
    description,
    speakers: names.flatMap((name) => speakers.get(name ?? '') ?? []),
    topics: talk.tags,
    event,
    durationSec: talk.duration,
    publishedMs,
    filmedMs: talk.speaker ? publishedMs - chance.whole(20, 150) * DAY_MS : 0,
    language,
    subtitles: talk.youtube ? [] : subtitlesOf(id, language, daysAgo ?? (SHIPPED_AT - publishedMs) / DAY_MS),
    ...(talk.dubs && { dubs: Object.fromEntries(talk.dubs.map((code) => [code, stream(code)])) }),
    kind: talk.kind ?? 'VYK Talk',
    ...(talk.youtube && { youtube: talk.youtube }),
    hasPicture: talk.picture ?? true,
    views: viewsOf(id, (today - publishedMs) / DAY_MS),
    presence: presenceOf(talk),
    ...(talk.was && { shippedTitle: talk.was.title }),
  };
}

/**
 * The checks go from strong to weak: `graphqlOnly` wins over `withdrawn`, and both over the age.
 * Comparing with undefined matters, as a talk with `daysAgo` 0 is new as well.
 */
function presenceOf({ graphqlOnly, withdrawn, daysAgo }: WrittenTalk): Talk['presence'] {
  if (graphqlOnly) return 'graphqlOnly';
  if (withdrawn) return 'withdrawn';
  return daysAgo === undefined ? 'always' : 'new';
}

const dubbedTalks = (today: number): readonly Talk[] =>
  VOCARI_SEED_TALKS.map((talk) => {
    // A dubbed talk without an entry here still appears, with an empty role and bio and no topics.
    const { role, bio, tags } = DUBBED[talk.id] ?? { role: '', bio: '', tags: [] };
    const publishedMs = Date.parse(talk.publishedAt);
    return {
      id: talk.id,
      slug: talk.slug,
      title: talk.title,
      description: talk.description,
      speakers: [{ name: talk.presenterDisplayName, role, bio }],
      topics: tags,
      event: talk.videoContext,
      durationSec: talk.duration,
      publishedMs,
      filmedMs: Date.parse(talk.recordedOn),
      language: 'en',
      subtitles: subtitlesOf(talk.id, 'en', 1000),
      dubs: talk.playerData.dubbedVideoStreams as Readonly<Record<string, string>>,
      kind: 'VYK Talk',
      hasPicture: true,
      views: viewsOf(talk.id, (today - publishedMs) / DAY_MS),
      presence: 'always',
    };
  });

/** Volunteers translate the popular languages first, and the oldest talks have had the most time. */
export function subtitlesOf(id: string, spoken: string, ageDays: number): readonly string[] {
  // The word before the id gives subtitles a sequence apart from that of views and filming dates.
  const chance = chanceOf(`subtitles ${id}`);
  // At 70 days the reach is 0.15 + 0.1 = 0.25, and from 595 days on it is 1.
  const reach = Math.min(1, 0.15 + ageDays / 700);
  // The chance falls with the place in `LANGUAGES`: with a reach of 0.25 it is 0.2875 at index 0
  // and 0.225 at index 10. Reordering that list therefore changes the subtitles of existing talks.
  const translated = LANGUAGES.map(([, code]) => code).filter(
    (code, index) => code !== spoken && chance.next() < reach * (1.15 - index / 40),
  );
  return [spoken, ...translated];
}

export function viewsOf(id: string, ageDays: number): number {
  const chance = chanceOf(`views ${id}`);
  // The cube makes most factors small, between 0.2 and just under 4.2. At 100 days and a draw of
  // 0.5 this is 90,400 * 0.7 = 63,280. Age stops counting after 900 days.
  return Math.round((400 + Math.min(ageDays, 900) * 900) * (0.2 + chance.next() ** 3 * 4));
}

/**
 * Entities go first, or `&amp;` would leave "amp" behind. NFD splits an accent from its letter so
 * that only the accent is dropped: "It’s Zoë &amp; me" becomes "its_zoe_me". Trimming comes last,
 * since the cut at 100 can end on an underscore.
 */
export const slugOf = (text: string) =>
  text
    .replace(/&\w+;/g, ' ')
    .normalize('NFD')
    .replace(/[\u0300-\u036f'’]/g, '')
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '_')
    .slice(0, 100)
    .replace(/^_|_$/g, '');
