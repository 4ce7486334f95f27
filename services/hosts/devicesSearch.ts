/*
 * Finds talks for a query and wraps them in a document of typed resources that point to each other
 * by type and id. searchTalks filters and ranks the talks; searchDocument then turns each into a
 * resource with resourceOf and gathers its media, images and speakers with recordsOf. These two
 * must agree on types and ids, or a reference would lead nowhere in the included list. Related
 * videos and topic tags are given as references only.
 */
import type { TalkRow } from '../catalogue/types';
import type { LiveCatalogue } from '../world/liveCatalogue';

interface Resource {
  readonly type: string;
  readonly id: string;
  readonly attributes: Readonly<Record<string, unknown>>;
  readonly relationships?: Readonly<Record<string, { readonly data: unknown }>>;
}

/** Every word must begin some word of the talk; title and speaker count most, then the newest first. */
export function searchTalks(catalogue: LiveCatalogue, query: string, limit: number): readonly TalkRow[] {
  const words = wordsOf(query);
  // A query of nothing but signs and spaces has no words, and every() on an empty list is true, so
  // without this line it would match all talks.
  if (words.length === 0) return [];
  const found = catalogue.talks().flatMap((talk) => {
    const headline = wordsOf(`${talk.title} ${talk.speaker_name}`);
    const rest = wordsOf(`${talk.description} ${talk.context}`);
    const has = (list: readonly string[], word: string) => list.some((each) => each.startsWith(word));
    if (!words.every((word) => has(headline, word) || has(rest, word))) return [];
    // The score counts the query words that begin a word of the title or the speaker's name. For
    // 'ocean smi', a talk 'Ocean Life' by Ann Smith scores 2; with Smith only in the description
    // it scores 1.
    return [{ talk, score: words.filter((word) => has(headline, word)).length }];
  });
  // The sort is stable, so talks with equal scores keep the order of catalogue.talks(), and newest
  // first rests on that order. A limit that isn't a finite number becomes 10, a negative one 0.
  return found
    .sort((a, b) => b.score - a.score)
    .slice(0, Number.isFinite(limit) ? Math.max(0, limit) : 10)
    .map(({ talk }) => talk);
}

/**
 * Query and talks go through the same steps, so accents and case don't matter: 'Café-Zoë' becomes
 * 'cafe' and 'zoe'. NFD parts each accent from its letter so that it can be removed; the filter
 * drops the empty pieces that split leaves at the ends.
 */
const wordsOf = (text: string) =>
  text
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .toLowerCase()
    .split(/[^\p{L}\p{N}]+/u)
    .filter(Boolean);

/** The answer to a search: talks, and beside them the records they refer to. */
export function searchDocument(catalogue: LiveCatalogue, query: string, limit: number) {
  const talks = searchTalks(catalogue, query, limit);
  // Keyed by type and id, so a speaker of several found talks is included once.
  const included = new Map<string, Resource>();
  for (const talk of talks) {
    for (const record of recordsOf(talk, catalogue)) included.set(`${record.type}/${record.id}`, record);
  }
  return { data: talks.map((talk) => resourceOf(talk, catalogue)), included: [...included.values()] };
}

/**
 * Used for the reference and for the record, so that both name the same type.
 */
const mediaType = (talk: TalkRow) => (talk.youtube_identifier ? 'youtube-media' : 'media');

/**
 * A talk has one medium, under 'media' or 'youtube-media', and the other relationship is null. The
 * recording date is the UTC day and is left out when there is no filming time.
 */
function resourceOf(talk: TalkRow, catalogue: LiveCatalogue): Resource {
  const list = (type: string, ids: readonly string[]) => ({ data: ids.map((id) => ({ type, id })) });
  const media = { data: { type: mediaType(talk), id: talk.id } };
  return {
    type: 'video',
    id: talk.id,
    attributes: {
      title: talk.title,
      slug: talk.slug,
      description: talk.description,
      context: talk.context,
      'speaker-name': talk.speaker_name,
      'published-at': new Date(talk.published_timestamp).toISOString(),
      ...(talk.filmed_timestamp && { 'recorded-on': new Date(talk.filmed_timestamp).toISOString().slice(0, 10) }),
    },
    relationships: {
      'related-videos': list('video', catalogue.related(talk.id)),
      'topic-tags': list(
        'topic-tag',
        catalogue.topics(talk.id).map((tag) => tag.id),
      ),
      speakers: list(
        'speaker',
        catalogue.speakers(talk.id).map((speaker) => speaker.id),
      ),
      media: talk.youtube_identifier ? { data: null } : media,
      'youtube-media': talk.youtube_identifier ? media : { data: null },
      images: list('image', [talk.id]),
    },
  };
}

/**
 * Both sizes are given with the same picture address; only the stated width and height differ.
 */
const SIZES = [
  { width: 640, height: 360 },
  { width: 1920, height: 1080 },
];

function recordsOf(talk: TalkRow, catalogue: LiveCatalogue): readonly Resource[] {
  // Talk 12 gets the ids '12-640' and '12-1920'. Without a picture the image record stays, since
  // resourceOf refers to it in any case, but it lists no sizes.
  const sizes = talk.image_url ? SIZES.map((size) => ({ id: `${talk.id}-${size.width}`, ...size })) : [];
  return [
    {
      type: mediaType(talk),
      id: talk.id,
      attributes: talk.youtube_identifier
        ? {
            duration: talk.duration,
            'start-time': talk.start_time,
            identifier: talk.youtube_identifier,
            url: `https://www.vyk.example/external/${talk.youtube_identifier}`,
          }
        : {
            duration: talk.duration,
            'start-time': talk.start_time,
            identifier: talk.media_slug,
            hls: { url: talk.url },
          },
    },
    {
      type: 'image',
      id: talk.id,
      attributes: {},
      relationships: { 'image-sizes': { data: sizes.map(({ id }) => ({ type: 'image-size', id })) } },
    },
    ...sizes.map(({ id, width, height }) => ({
      type: 'image-size',
      id,
      attributes: { width, height, url: talk.image_url },
    })),
    ...catalogue.speakers(talk.id).map((speaker) => {
      // The first word is the first name and the rest the last name: 'Ann van Dyk' gives 'Ann' and
      // 'van Dyk'. A single word leaves the last name empty.
      const [firstname = '', ...rest] = speaker.name.split(' ');
      return {
        type: 'speaker',
        id: speaker.id,
        attributes: {
          firstname,
          lastname: rest.join(' '),
          'photo-url': speaker.image_url,
          description: speaker.description,
          'who-they-are': speaker.bio,
        },
      };
    }),
  ];
}
