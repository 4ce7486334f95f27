/*
 * Builds the rows of the catalogue tables from the generator's talks, for the state that shipped
 * or the current one. stateOf first picks the talks that belong to the state; the helpers then
 * derive rows from that list, so links and translations point at talks that have a videos row.
 * Rows carry no created_at or updated_at, which Draft leaves out. Ids depend on content or on
 * position in the complete input, not on the chosen state, so rows of two states can be matched by
 * id if both calls get the same talks in the same order.
 */
import { chanceOf } from './chance';
import { LANGUAGES } from './languages';
import { ribbonsOf } from './ribbons';
import { DAY_MS, SHIPPED_AT, type Talk } from './talk';
import podcasts from './texts/podcasts.json';
import translations from './texts/translations.json';
import { POPULAR_TOPICS, TOPIC_IDS } from './topics';
import type { CatalogueTables, TableName } from './types';

/** Rows before anyone knows when they were written. */
export type Draft<T> = Omit<T, 'created_at' | 'updated_at'>;
/**
 * The index [number] takes the row type out of each table's array, so a new table in
 * CatalogueTables makes stateOf fail to compile until it returns that table too.
 */
export type Drafts = { readonly [Name in TableName]: readonly Draft<CatalogueTables[Name][number]>[] };

const RELATED_TALKS = 6;
/** How many talks a related one is chosen from; comparing each with each would take minutes for thousands. */
const CANDIDATES = 40;

/** The catalogue as it was when it shipped, or as it is now. */
export function stateOf(all: readonly Talk[], state: 'shipped' | 'current', today: number): Drafts {
  // Shipped means 'always' plus 'withdrawn'. Current means all but 'withdrawn', so 'new' and
  // 'graphqlOnly' talks come in there.
  const isShipped = state === 'shipped';
  const talks = all.filter(({ presence }) =>
    isShipped ? presence === 'always' || presence === 'withdrawn' : presence !== 'withdrawn',
  );
  // A graphqlOnly talk still gets its videos row in the current state, but ribbonsOf must not see
  // it.
  const ribbons = ribbonsOf(talks.filter(({ presence }) => presence !== 'graphqlOnly'));
  // Ribbon links and translations are filtered by these ids. Ribbon links are numbered after the
  // filter, so their index has no gaps.
  const present = new Set(talks.map((talk) => talk.id));
  return {
    languages: LANGUAGES.map(([id, code, name, endonym], index) => ({ id, index, code, name, endonym })),
    topics: TOPICS.slice(0, POPULAR_TOPICS),
    topic_tags: TOPICS,
    videos: talks.map((talk) => videoRow(talk, isShipped)),
    ...speakersOf(all, talks),
    video_topic_tags: talks.flatMap(({ id, topics }) =>
      topics.map((name, index) => {
        // Links store ids while talks hold names, so each topic name in a talk has to be a key of
        // TOPIC_IDS.
        const topicId = TOPIC_IDS[name] ?? '';
        return { id: `${id}_${topicId}`, index, video_id: id, topic_tag_id: topicId };
      }),
    ),
    video_languages: talks.flatMap(({ id, subtitles }) =>
      subtitles.map((code, index) => {
        // Subtitle codes must be spelled exactly as in LANGUAGES, since the lookup is
        // case-sensitive.
        const languageId = LANGUAGE_IDS.get(code) ?? '';
        return { id: `${id}_${languageId}`, index, video_id: id, language_id: languageId };
      }),
    ),
    related_videos: relatedOf(talks),
    ribbons: ribbons.map(({ id, title, type }, index) => ({ id, index, title, type })),
    ribbon_videos: ribbons.flatMap(({ id, talkIds }) =>
      talkIds
        .filter((talkId) => present.has(talkId))
        .map((talkId, index) => ({ id: `${id}_${talkId}`, index, video_id: talkId, ribbon_id: id })),
    ),
    ...podcastsOf(isShipped, today),
    translations: translationsOf(present),
  };
}

/**
 * The order of entries in TOPIC_IDS sets the index. The topics table is the head of this same
 * list, so its rows share ids and indexes with topic_tags.
 */
const TOPICS = Object.entries(TOPIC_IDS).map(([name, id], index) => ({ id, index, name }));
const LANGUAGE_IDS = new Map(LANGUAGES.map(([id, code]) => [code, id]));

/**
 * The two states can give different rows for one talk: shippedTitle replaces the title in the
 * shipped state alone, and dubs appear in the current state alone. A YouTube talk gets an empty
 * url and its identifier instead, which is how playerDataOf in the GraphQL service tells the two
 * kinds apart.
 */
function videoRow(talk: Talk, isShipped: boolean): Drafts['videos'][number] {
  const { id, slug, dubs, youtube } = talk;
  // Films of our own come from another workshop, which files its streams by project.
  const media = `https://media.vyk.example/${talk.kind === 'Quenda Original' ? 'project_masters/' : ''}${id}`;
  return {
    id,
    slug,
    title: (isShipped && talk.shippedTitle) || talk.title,
    description: talk.description,
    context: talk.event,
    speaker_name: talk.speakers.map((speaker) => speaker.name).join(' + '),
    duration: talk.durationSec,
    filmed_timestamp: talk.filmedMs,
    published_timestamp: talk.publishedMs,
    image_url: talk.hasPicture ? `https://images.vyk.example/talks/${id}.jpg` : '',
    url: youtube ? '' : `${media}/manifest.m3u8`,
    media_slug: slug,
    media_type: youtube ? 'youtube' : 'hls',
    youtube_identifier: youtube ?? '',
    start_time: 0,
    // When the app shipped, the content network did not tell of dubs yet.
    ...(dubs &&
      !isShipped && {
        dubbed_streams: dubs,
        has_dubbed_streams: true,
        subtitles_metadata_url: `${media}/metadata.json`,
      }),
  };
}

/**
 * Takes both lists because ids are numbered over all talks while rows are made for the present
 * ones. Numbering the present talks instead would shift the ids whenever a talk comes or goes.
 */
function speakersOf(all: readonly Talk[], talks: readonly Talk[]): Pick<Drafts, 'speakers' | 'video_speakers'> {
  const names = new Set(all.flatMap((talk) => talk.speakers.map((speaker) => speaker.name)));
  // The Set keeps names in order of first appearance, so the first is 9001 and the third 9003.
  // Putting a talk with a new speaker anywhere but at the end of the list renumbers those after
  // it.
  const ids = new Map([...names].map((name, index) => [name, String(9001 + index)]));
  // Speakers are one person if their names are equal. The role and bio of the last talk win.
  const speakers = new Map(talks.flatMap((talk) => talk.speakers.map((speaker) => [speaker.name, speaker])));
  return {
    speakers: [...speakers.values()].map(({ name, role, bio }) => {
      const id = ids.get(name) ?? '';
      return { id, name, description: role, bio, image_url: `https://images.vyk.example/speakers/${id}.jpg` };
    }),
    video_speakers: talks.flatMap((talk) =>
      talk.speakers.map(({ name }, index) => {
        const speakerId = ids.get(name) ?? '';
        return { id: `${talk.id}_${speakerId}`, index, video_id: talk.id, speaker_id: speakerId };
      }),
    ),
  };
}

/** Talks that share the most topics. Talks that came later are only related to by newer ones, so old lists stay. */
function relatedOf(talks: readonly Talk[]): Drafts['related_videos'] {
  const byTopic = new Map<string, Talk[]>();
  for (const talk of talks) {
    // Candidates have to exist in both states, so new, withdrawn and graphqlOnly talks get a list
    // of their own but are not proposed to others.
    if (talk.presence !== 'always') continue;
    for (const topic of talk.topics) {
      const list = byTopic.get(topic);
      if (list) list.push(talk);
      else byTopic.set(topic, [talk]);
    }
  }
  return talks.flatMap((talk) => {
    const chance = chanceOf(`related ${talk.id}`);
    const shared = (other: Talk) => other.topics.filter((topic) => talk.topics.includes(topic)).length;
    // A topic with up to 40 talks gives all of them, a larger one 10 random picks that may repeat.
    // Topics with 12, 40 and 300 talks give 12 + 40 + 10 = 62 candidates before duplicates go.
    const candidates = talk.topics.flatMap((topic) => {
      const list = byTopic.get(topic) ?? [];
      return list.length <= CANDIDATES ? list : Array.from({ length: CANDIDATES / 4 }, () => chance.pick(list));
    });
    // A talk that shares two topics turns up in both lists, hence the Set. Comparing by identity
    // works because the lists hold the same objects as talks.
    const found = [...new Set(candidates)].filter((other) => other !== talk);
    // Counted once for each candidate, as the comparison below runs many times. The sort is
    // stable, so equal scores keep the order in which they were found.
    const scores = new Map(found.map((other) => [other, shared(other)]));
    found.sort((a, b) => (scores.get(b) ?? 0) - (scores.get(a) ?? 0));
    const unsynced = BACKSTAGE[talk.id];
    // The unsynced talk goes first so that the cut to six cannot drop it; it leaves five places
    // for the others. For 71050, the row with index 0 points to 71062.
    const ids = [...(unsynced ? [unsynced] : []), ...found.map((other) => other.id)].slice(0, RELATED_TALKS);
    return ids.map((relatedId, index) => ({
      id: `${talk.id}_${relatedId}`,
      index,
      video_id: talk.id,
      related_video_id: relatedId,
    }));
  });
}

/** A related talk that the change sets never bring; the app has to fetch it. */
const BACKSTAGE: Readonly<Record<string, string>> = { '71050': '71062' };

/**
 * Episodes are numbered before the filter, so leaving some out of the shipped state does not
 * change the ids of the rest. The third episode of a show with id 12 is 12003, with an index that
 * starts at 1. Those without a fixed date are placed relative to today (daysAgo 2 means
 * 172,800,000 ms earlier) and stay out of the shipped state.
 */
function podcastsOf(isShipped: boolean, today: number): Pick<Drafts, 'podcasts' | 'podcast_episodes'> {
  const shows = podcasts.map((show) => ({
    ...show,
    episodes: show.episodes
      .map((episode, index) => ({
        ...episode,
        id: `${show.id}${String(index + 1).padStart(3, '0')}`,
        index: index + 1,
        publishedMs: episode.published
          ? Date.parse(`${episode.published}T05:00:00Z`)
          : today - (episode.daysAgo ?? 0) * DAY_MS,
      }))
      .filter((episode) => !isShipped || episode.published),
  }));
  // Each show needs at least one episode left in either state, because Math.max of no values is
  // -Infinity.
  return {
    podcasts: shows.map(({ id, title, description, episodes }, index) => ({
      id,
      index,
      title,
      description,
      image_url: `https://images.vyk.example/podcasts/${id}.jpg`,
      last_published: Math.max(...episodes.map((episode) => episode.publishedMs)),
    })),
    podcast_episodes: shows.flatMap((show) =>
      show.episodes.map(({ id, index, title, description, duration, publishedMs }) => ({
        id,
        podcast_id: show.id,
        index,
        title,
        description,
        media_id: id,
        media_url: `https://media.vyk.example/podcasts/${id}.mp3`,
        duration,
        published: publishedMs,
      })),
    ),
  };
}

/**
 * The JSON goes from language code to talk id to a list of title, description and speaker, in that
 * order. A text that is missing or empty leaves its field out, so that a reader falling back with
 * ?? gets the original text and not an empty string.
 */
const translationsOf = (present: ReadonlySet<string>): Drafts['translations'] =>
  Object.entries(translations as Readonly<Record<string, Readonly<Record<string, readonly string[]>>>>).flatMap(
    ([code, texts]) =>
      Object.entries(texts)
        .filter(([talkId]) => present.has(talkId))
        .map(([talkId, [title, description, speaker]]) => {
          const languageId = LANGUAGE_IDS.get(code) ?? '';
          return {
            id: `${talkId}-${languageId}`,
            video_id: talkId,
            language_id: languageId,
            ...(title && { title }),
            ...(description && { description }),
            ...(speaker && { speaker_name: speaker }),
          };
        }),
  );

/** A month before the export; only one talk was touched on its very day. */
export const SETTLED_AT = SHIPPED_AT - 30 * DAY_MS;
