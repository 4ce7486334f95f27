/*
 * Shapes catalogue rows into the objects that the GraphQL schema describes. videoOf joins a talk's
 * row with its translated texts and its facts, and leaves the costlier parts as functions, which
 * graphql-js calls when a query selects them. The player's data is a separate structure that
 * travels as a JSON string within the talk.
 */
import type { LanguageRow, TalkRow } from '../catalogue/types';
import type { LiveCatalogue } from '../world/liveCatalogue';

/**
 * Whole codes in lower case, since languageOf lowers a code before looking it up. A code with a
 * region would need an entry of its own.
 */
const RIGHT_TO_LEFT = new Set(['ar', 'he', 'fa', 'ur', 'ckb', 'ps', 'ug', 'yi']);

export const languageOf = (language: LanguageRow) => ({
  id: language.id,
  endonym: language.endonym,
  englishName: language.name,
  internalLanguageCode: language.code,
  rtl: RIGHT_TO_LEFT.has(language.code.toLowerCase()),
});

/**
 * 0 stands for an unknown day and must become null, or it would read as 1970-01-01.
 */
const isoDay = (ms: number) => (ms ? new Date(ms).toISOString().slice(0, 10) : null);

/** A talk as GraphQL knows it, its texts in the asked language where they were translated. */
export function videoOf(talk: TalkRow, catalogue: LiveCatalogue, language = 'en') {
  // Each text falls back by itself: a translation with a title but no description shows the
  // original description.
  const texts = catalogue.texts(talk.id, language);
  const facts = catalogue.facts(talk.id);
  // One function serves both player fields, and the JSON is built when either is asked for.
  const playerData = () => JSON.stringify(playerDataOf(talk, catalogue));
  return {
    id: talk.id,
    slug: talk.slug,
    title: texts?.title ?? talk.title,
    description: texts?.description ?? talk.description,
    duration: talk.duration,
    publishedAt: talk.published_timestamp ? new Date(talk.published_timestamp).toISOString() : null,
    recordedOn: isoDay(talk.filmed_timestamp),
    presenterDisplayName: texts?.speaker_name ?? talk.speaker_name,
    videoContext: talk.context,
    hlsUrl: talk.url || null,
    hasDubbedStreams: talk.has_dubbed_streams ?? talk.dubbed_streams !== undefined,
    playerData,
    orlemPlayerData: playerData,
    type: { name: facts.type },
    primaryImageSet: talk.image_url
      ? [
          { url: talk.image_url, width: 1600, height: 1200, aspectRatioName: '4x3' },
          { url: talk.image_url, width: 1600, height: 900, aspectRatioName: '16x9' },
        ]
      : [],
    speakers: () => ({
      nodes: catalogue.speakers(talk.id).map((speaker) => {
        // Splits at the first space: "Ana Maria Cruz" becomes "Ana" and "Maria Cruz", and a single
        // name gets an empty lastname.
        const [firstname, ...rest] = speaker.name.split(' ');
        return {
          id: speaker.id,
          firstname,
          lastname: rest.join(' '),
          title: '',
          photoUrl: speaker.image_url,
          whoTheyAre: speaker.bio,
          description: speaker.description,
        };
      }),
    }),
    topics: () => ({ nodes: catalogue.topics(talk.id) }),
    learningProductTopic: facts.learningTopic ?? null,
    publishedSubtitleLanguages: () => ({ nodes: catalogue.languages(talk.id).map(languageOf) }),
    talkExtras: { footnotes: footnotesOf(talk) },
  };
}

/** What a player needs of a talk: streams, subtitles and the languages they come in. */
function playerDataOf(talk: TalkRow, catalogue: LiveCatalogue) {
  const { nativeLanguage } = catalogue.facts(talk.id);
  // A dub in the spoken language is no choice for the player, so it is dropped. If nothing else
  // remains, dubbedVideoStreams is left out altogether.
  const dubs = Object.entries(talk.dubbed_streams ?? {}).filter(([code]) => code !== nativeLanguage);
  // An empty url decides for YouTube. Otherwise the metadata address is made from the stream's,
  // which must end in /manifest.m3u8 for the replacement to work.
  return {
    id: talk.id,
    mediaProjectVersionIdentifier: talk.media_slug,
    nativeLanguage,
    languages: catalogue.languages(talk.id).map(({ code, name, endonym }) => ({
      languageCode: code,
      languageName: name,
      endonym,
    })),
    ...(dubs.length > 0 && { dubbedVideoStreams: Object.fromEntries(dubs) }),
    resources: talk.url
      ? { hls: { stream: talk.url, metadata: talk.url.replace('/manifest.m3u8', '/metadata.json') } }
      : { youtube: { code: talk.youtube_identifier } },
  };
}

/** Every third talk names its sources. */
function footnotesOf(talk: TalkRow) {
  // Depends on the id alone, so a talk keeps its footnotes between requests: 71052 divides by 3
  // and has one, 71050 leaves 1 and has none.
  if (Number(talk.id) % 3 !== 0) return [];
  return [
    {
      author: talk.speaker_name,
      annotation: 'The longer story behind the opening example.',
      date: String(new Date(talk.filmed_timestamp).getUTCFullYear()),
      linkUrl: `https://www.vyk.example/notes/${talk.slug}`,
      source: 'VYK Notes',
      text: '',
      timecode: '00:24',
      title: `Notes on “${talk.title}”`,
      category: 'article',
    },
  ];
}
