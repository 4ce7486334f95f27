/*
 * Declares the GraphQL types that the app can query and the root object that answers them from the
 * live catalogue. The schema holds no resolvers: graphql-js reads each field from the value its
 * parent returned and, where that is a function, calls it with the field's arguments. The root
 * object closes over the catalogue and the asking account, so it has to be made anew for another
 * viewer. Lists of talks go through connection for paging and videoOf for their shape.
 */
import { buildSchema } from 'graphql';
import type { Account } from '../world/accounts';
import type { LiveCatalogue } from '../world/liveCatalogue';
import { connection, type PageArguments } from './connection';
import { transcriptOf } from './transcript';
import { videoOf } from './video';

/**
 * buildSchema gives the two date scalars no conversion of their own, so resolvers must return
 * finished ISO strings, and arguments arrive as the client sent them.
 */
export const schema = buildSchema(/* GraphQL */ `
  scalar ISO8601Date
  scalar ISO8601DateTime

  enum ChannelOptions { ALL VYK }
  enum AvatarType { SVG PNG }

  type Query {
    viewer: Viewer
    video(id: ID, slug: String, channelId: Int, language: String): Video
    videos(
      id: [Int!]
      slug: [String!]
      language: String
      isPublished: [Boolean!] = [true]
      channel: ChannelOptions
      first: Int
      after: String
    ): VideoConnection!
    translation(videoId: ID!, language: String!): Translation
  }

  type PageInfo { hasNextPage: Boolean!, endCursor: String }

  type Viewer {
    id: ID!
    watchedVideos(watchedAfter: ISO8601Date, watchedBefore: ISO8601Date, first: Int, after: String): VideoConnection!
  }

  type VideoConnection { nodes: [Video], edges: [VideoEdge], pageInfo: PageInfo!, totalCount: Int! }
  type VideoEdge { node: Video, cursor: String! }

  type Video {
    id: ID!
    slug: String!
    title: String!
    description: String
    duration: Int!
    publishedAt: ISO8601DateTime
    recordedOn: ISO8601Date
    presenterDisplayName: String
    videoContext: String
    hlsUrl: String
    hasDubbedStreams: Boolean!
    playerData: String!
    orlemPlayerData: String!
    type: VideoType!
    primaryImageSet: [Image!]
    speakers: SpeakerConnection
    topics: TopicConnection
    learningProductTopic: Topic
    publishedSubtitleLanguages: LanguageConnection
    talkExtras: TalkExtras
  }

  type VideoType { name: String! }
  type Image { url: String!, width: Int, height: Int, aspectRatioName: String! }
  type SpeakerConnection { nodes: [Speaker] }
  type Speaker {
    id: ID!
    firstname: String
    lastname: String
    title: String
    photoUrl: String
    whoTheyAre: String
    description: String
  }
  type TopicConnection { nodes: [Topic] }
  type Topic { id: ID!, name: String!, slug: String }
  type LanguageConnection { nodes: [Language] }
  type Language { id: ID!, endonym: String!, englishName: String!, internalLanguageCode: String!, rtl: Boolean! }
  type TalkExtras { footnotes: [Footnote!] }
  type Footnote {
    author: String
    annotation: String
    date: String
    linkUrl: String
    source: String
    text: String
    timecode: String
    title: String
    category: String
  }

  type Translation {
    id: ID!
    language: Language!
    reviewer: Person
    translator: Person
    paragraphs: [Paragraph!]
  }
  type Paragraph { cues: [Cue!] }
  type Cue { text: String!, time: Int! }
  type Person { id: ID!, profilePath: String, avatar: Avatar, name: PersonName }
  type PersonName { full: String }
  type Avatar { url: String, generatedUrl(type: AvatarType): String }
`);

/**
 * A query may also send isPublished and channel. They travel along in the rest object, of which
 * connection reads just first and after.
 */
interface VideosArguments extends PageArguments {
  readonly id?: readonly number[];
  readonly slug?: readonly string[];
  readonly language?: string;
}

interface VideoArguments {
  readonly id?: string;
  readonly slug?: string;
  readonly language?: string;
}

interface WatchedArguments extends PageArguments {
  readonly watchedAfter?: string;
  readonly watchedBefore?: string;
}

/** What the query's outermost fields answer, for the one who asks. */
export function root(catalogue: LiveCatalogue, viewer: Account | undefined) {
  return {
    // The id wins over the slug, and catalogue.talk is asked with either. An unknown talk ends as
    // null, which the schema allows here.
    video({ id, slug, language }: VideoArguments) {
      const talk = catalogue.talk(id ?? slug ?? '');
      return talk && videoOf(talk, catalogue, language);
    },
    videos({ id, slug, language, ...page }: VideosArguments) {
      // Ids come in as Int but the catalogue keeps them as strings. An empty list still counts as
      // naming talks and finds none, whereas leaving out both arguments lists the whole catalogue.
      const wanted = id?.map(String) ?? slug;
      // Talks come in the order asked for and unknown ones are skipped. With 30 ids of which two
      // are unknown, first becomes 30 and the page holds 28 nodes, where connection's own default
      // would stop at 25.
      const talks = wanted ? wanted.flatMap((each) => catalogue.talk(each) ?? []) : catalogue.talks();
      // Whoever names the talks gets them all on one page.
      const first = page.first ?? wanted?.length;
      return connection(talks, { ...page, first }, (talk) => videoOf(talk, catalogue, language));
    },
    translation: ({ videoId, language }: { videoId: string; language: string }) =>
      transcriptOf(catalogue, videoId, language),
    viewer: viewer && {
      id: String(viewer.id),
      // Without an account the whole viewer field is null, so this runs for a known one.
      watchedVideos({ watchedAfter, watchedBefore, ...page }: WatchedArguments) {
        const from = watchedAfter ? Date.parse(watchedAfter) : 0;
        // The upper bound is exclusive. A plain date is parsed as midnight UTC, so a watchedBefore
        // of 2026-07-02 leaves that day out and the same value as watchedAfter takes it in.
        const to = watchedBefore ? Date.parse(watchedBefore) : Number.POSITIVE_INFINITY;
        const watched = viewer.watched.filter(({ at }) => at >= from && at < to);
        // Watched talks that the catalogue no longer finds are dropped before paging, so that
        // totalCount and the cursors fit what is returned.
        const talks = watched.flatMap(({ id }) => catalogue.talk(id) ?? []);
        // The default of 100 holds when first is left out; an explicit null overrides it and falls
        // back to connection's 25.
        return connection(talks, { first: 100, ...page }, (talk) => videoOf(talk, catalogue));
      },
    },
  };
}
