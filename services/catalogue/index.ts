import type { Catalogue, CatalogueOptions, TalkFacts, TalkRow } from './types';

const DAY = 86_400_000;
const SHIPPED = Date.UTC(2026, 9, 1);
const CURRENT = Date.UTC(2026, 10, 1);

const TALKS = [
  ['1001', 'Why the tide keeps better time than we do', 'Ines Marrow'],
  ['1002', 'A library under the ice', 'Tobias Wren'],
  ['1003', 'What a city hears at night', 'Amara Oduya-Lind'],
  ['1004', 'The quiet maths of a good queue', 'Felix Arnesen'],
] as const;

/** A handful of talks. not built yet: the full sample catalogue with its size switch. */
export function loadCatalogue(_options: CatalogueOptions = {}): Catalogue {
  const stamps = (index: number) => {
    const at = index === 0 ? CURRENT - DAY : SHIPPED - index * 30 * DAY;
    return { created_at: at, updated_at: at };
  };
  const slug = (title: string) => title.toLowerCase().replace(/[^a-z]+/g, '_');
  const videos = TALKS.map(
    ([id, title, speaker], index): TalkRow => ({
      id,
      slug: slug(title),
      title,
      description: `${speaker} on ${title.charAt(0).toLowerCase()}${title.slice(1)}.`,
      context: 'VYK Harbour 2026',
      speaker_name: speaker,
      duration: 300 + index * 240,
      filmed_timestamp: SHIPPED - (index * 30 + 20) * DAY,
      published_timestamp: SHIPPED - index * 30 * DAY,
      image_url: `https://images.vyk.example/talks/${id}.jpg`,
      url: `https://media.vyk.example/${id}/manifest.m3u8`,
      media_slug: slug(title),
      media_type: 'hls',
      youtube_identifier: '',
      start_time: 0,
      subtitles_metadata_url: `https://media.vyk.example/${id}/metadata.json`,
      ...stamps(index),
    }),
  );
  const facts = (index: number): TalkFacts => ({
    type: 'VYK Talk',
    nativeLanguage: 'en',
    views: 12_000 * (index + 1),
    isInSync: true,
  });
  return {
    tables: {
      languages: [
        { id: 'en', index: 0, code: 'en', name: 'English', endonym: 'English', ...stamps(1) },
        { id: 'fr', index: 1, code: 'fr', name: 'French', endonym: 'Français', ...stamps(1) },
      ],
      topics: [{ id: '1', index: 0, name: 'science', ...stamps(1) }],
      topic_tags: [{ id: '1', index: 0, name: 'science', ...stamps(1) }],
      videos,
      speakers: TALKS.map(([id, , name], index) => ({
        id: `s${id}`,
        name,
        bio: 'Writer',
        description: `${name} writes about everyday wonders.`,
        image_url: `https://images.vyk.example/speakers/s${id}.jpg`,
        ...stamps(index),
      })),
      video_speakers: TALKS.map(([id], index) => ({
        id: `${id}_s${id}`,
        index: 0,
        video_id: id,
        speaker_id: `s${id}`,
        ...stamps(index),
      })),
      video_topic_tags: TALKS.map(([id], index) => ({
        id: `${id}_1`,
        index: 0,
        video_id: id,
        topic_tag_id: '1',
        ...stamps(index),
      })),
      video_languages: TALKS.map(([id], index) => ({
        id: `${id}_en`,
        index: 0,
        video_id: id,
        language_id: 'en',
        ...stamps(index),
      })),
      related_videos: [
        { id: '1001_1002', index: 0, video_id: '1001', related_video_id: '1002', ...stamps(0) },
        { id: '1002_1003', index: 0, video_id: '1002', related_video_id: '1003', ...stamps(1) },
      ],
      ribbons: [{ id: 'newest', index: 0, title: 'Newest', type: 'newest', ...stamps(1) }],
      ribbon_videos: TALKS.map(([id], index) => ({
        id: `newest_${id}`,
        index,
        video_id: id,
        ribbon_id: 'newest',
        ...stamps(index),
      })),
      podcasts: [
        {
          id: '1',
          index: 0,
          title: 'Slow Signals',
          description: 'Stories that take their time.',
          image_url: 'https://images.vyk.example/podcasts/1.jpg',
          last_published: SHIPPED,
          ...stamps(1),
        },
      ],
      podcast_episodes: [
        {
          id: 'e1',
          podcast_id: '1',
          index: 1,
          title: 'The lighthouse keeper’s radio',
          description: 'Forty winters on one frequency.',
          media_id: 'e1',
          media_url: 'https://media.vyk.example/podcasts/e1.mp3',
          duration: 900,
          published: SHIPPED,
          ...stamps(1),
        },
      ],
      translations: [
        {
          id: '1001-fr',
          video_id: '1001',
          language_id: 'fr',
          title: 'Pourquoi la marée est plus ponctuelle que nous',
          ...stamps(0),
        },
      ],
    },
    facts: new Map(TALKS.map(([id], index) => [id, facts(index)])),
    versions: [SHIPPED, CURRENT],
    deleted: [],
  };
}
