/** Every query that the app sends to the maker's GraphQL service, word for word, with the shape of its answer. */
import {
  gql,
  type LazyQueryHookOptions,
  type OperationVariables,
  type QueryHookOptions,
  type SkipToken,
  type SuspenseQueryHookOptions,
  type TypedDocumentNode,
  useLazyQuery,
  useQuery,
  useSuspenseQuery,
} from '@apollo/client';

/** The service leaves out what it doesn't know. */
type Maybe<T> = T | null | undefined;
/**
 * Three things can be absent: the connection, its list and each single node. Readers have to
 * filter the nodes, not just test the list.
 */
type Nodes<T> = Maybe<{ readonly nodes?: Maybe<readonly Maybe<T>[]> }>;
/**
 * Gives several names the same optional, nullable type: `Fields<'name' | 'slug', string>` is `{
 * name?: Maybe<string>; slug?: Maybe<string> }`. It describes variables as well as answers, so a
 * variable typed this way may be left out.
 */
type Fields<Name extends string, T> = { readonly [Field in Name]?: Maybe<T> };
/**
 * Paging goes forward only: while `hasNextPage` is true, `endCursor` is what the next request
 * passes as `after`.
 */
interface PageInfo {
  readonly hasNextPage: boolean;
  /**
   * Can be null, so test `hasNextPage` first; a request with no `after` starts again at the first
   * page.
   */
  readonly endCursor?: Maybe<string>;
}

/**
 * Has to stay in step with the fragment below. Only `id` is certain; a topic may come without a
 * name to show.
 */
export type LearningProductTopic = { readonly id: string } & Fields<'name' | 'slug', string>;
/**
 * Even `id` can be absent here, unlike in the other types with an `id`, so it can't serve as a key
 * without a check.
 */
export type SpeakerNode = { readonly id?: Maybe<string> } & Fields<
  'firstname' | 'lastname' | 'photoUrl' | 'whoTheyAre' | 'description',
  string
>;

/**
 * A query that spreads this fragment must also interpolate it at the end of its own text, since a
 * spread without its definition makes the document invalid.
 */
export const LearningProductTopicFragmentDoc = gql`
  fragment LearningProductTopic on Video {
    learningProductTopic {
      id
      name
      slug
    }
  }
`;

/**
 * Shared by translator and reviewer. Picture and name are nested objects that can each be absent,
 * and so can the members inside them.
 */
export interface TranslationPerson {
  readonly id: string;
  readonly profilePath?: Maybe<string>;
  /**
   * The fragment asks for `generatedUrl` as SVG, so whatever shows it has to be able to draw SVG;
   * `url` is asked for without a format.
   */
  readonly avatar?: Maybe<Fields<'url' | 'generatedUrl', string>>;
  readonly name?: Maybe<Fields<'full', string>>;
}

/**
 * Mirrors the fragment below. The language is complete whenever a translation is there, while
 * either person may be absent.
 */
export interface TranslationInfo {
  readonly id: string;
  readonly language: {
    readonly id: string;
    readonly endonym: string;
    readonly englishName: string;
    readonly internalLanguageCode: string;
    /**
     * Tells whether the language is written from right to left, so that layout needn't derive it
     * from the language code.
     */
    readonly rtl: boolean;
  };
  readonly reviewer?: Maybe<TranslationPerson>;
  readonly translator?: Maybe<TranslationPerson>;
}

/**
 * The same selection stands under `reviewer` and `translator` because both are read as
 * `TranslationPerson`. A field added to that type has to be added in both places, or it stays
 * undefined for one of them.
 */
export const TranslationInfoFragmentDoc = gql`
  fragment TranslationInfo on Translation {
    id
    language {
      id
      endonym
      englishName
      internalLanguageCode
      rtl
    }
    reviewer {
      id
      profilePath
      avatar {
        url
        generatedUrl(type: SVG)
      }
      name {
        full
      }
    }
    translator {
      id
      profilePath
      avatar {
        url
        generatedUrl(type: SVG)
      }
      name {
        full
      }
    }
  }
`;

/**
 * The talks come as `edges` with a `node` each, not as the plain `nodes` that the other lists here
 * use, so code written for those can't read this one.
 */
export interface LearningHubDonutData {
  /** Absent while nobody is signed in. */
  readonly viewer?: Maybe<{
    /**
     * Asked for along with the list so that Apollo's cache can file the viewer as an entity of its
     * own.
     */
    readonly id: string;
    readonly watchedVideos?: Maybe<{
      readonly edges?: Maybe<
        readonly Maybe<{
          /**
           * Both the edge and its node may be null; skip such entries, don't take them for talks
           * without a topic.
           */
          readonly node?: Maybe<{
            readonly id: string;
            readonly learningProductTopic?: Maybe<LearningProductTopic>;
          }>;
        }>[]
      >;
      /**
       * Not optional, unlike the page information of the newest talks. A page holds 100 talks if
       * `first` is left out; an explicit null is not the same as leaving it out and switches that
       * default off.
       */
      readonly pageInfo: PageInfo;
      /**
       * Comes with the page but is no substitute for the length of `edges`, which `first` limits.
       */
      readonly totalCount: number;
    }>;
  }>;
}

/** One page of the talks that the signed-in user watched. */
export const LearningHubDonutDataDocument: TypedDocumentNode<
  LearningHubDonutData,
  Fields<'watchedBefore' | 'watchedAfter' | 'after', string> & Fields<'first', number>
> = gql`
  query LearningHubDonutData(
    $watchedBefore: ISO8601Date
    $watchedAfter: ISO8601Date
    $first: Int = 100
    $after: String
  ) {
    viewer {
      id
      watchedVideos(watchedAfter: $watchedAfter, watchedBefore: $watchedBefore, first: $first, after: $after) {
        edges {
          node {
            id
            ...LearningProductTopic
          }
        }
        pageInfo {
          hasNextPage
          endCursor
        }
        totalCount
      }
    }
  }
  ${LearningProductTopicFragmentDoc}
`;

/**
 * Despite the name there is no cursor and no `pageInfo`: the ids that the caller lists decide what
 * is asked for.
 */
export interface PaginatedVideos {
  readonly videos: Nodes<{
    /**
     * The variables take ids as numbers but answers carry them as text, so convert one side before
     * matching a talk to the id that was asked for.
     */
    readonly id: string;
    readonly slug: string;
    /** JSON. */
    readonly orlemPlayerData?: Maybe<string>;
    /**
     * Null or absent means unknown, which a plain truth test treats like false.
     */
    readonly hasDubbedStreams?: Maybe<boolean>;
  }>;
}

/** Player data of several talks, for their dubbed streams. */
export const PaginatedVideosDocument: TypedDocumentNode<PaginatedVideos, Fields<'videosId', readonly number[]>> = gql`
  query paginatedVideos($videosId: [Int!]) {
    videos(id: $videosId) {
      nodes {
        id
        slug
        orlemPlayerData
        hasDubbedStreams
      }
    }
  }
`;

/**
 * Apart from `id` every member may be absent, so a talk needs fallbacks before it is stored or
 * shown.
 */
export type NewestVideo = {
  readonly id: string;
  readonly duration?: Maybe<number>;
  /** Seconds, milliseconds or a date text. */
  readonly publishedAt?: Maybe<string | number>;
  /**
   * Typed like `publishedAt`, text or number, so it can't be compared or sorted before it is
   * brought to one form.
   */
  readonly recordedOn?: Maybe<string | number>;
  readonly type?: Maybe<Fields<'name', string>>;
  /**
   * One picture in several shapes. Choose by `aspectRatioName`, not by position, and expect an
   * entry without a `url`.
   */
  readonly primaryImageSet?: Maybe<readonly Fields<'url' | 'aspectRatioName', string>[]>;
  readonly speakers?: Nodes<SpeakerNode>;
  readonly topics?: Nodes<{ readonly id: string; readonly name?: Maybe<string> }>;
  /**
   * Gives only language codes; the subtitles themselves are not part of this answer.
   */
  readonly publishedSubtitleLanguages?: Nodes<Fields<'internalLanguageCode', string>>;
} & Fields<'slug' | 'title' | 'description' | 'presenterDisplayName' | 'videoContext' | 'hlsUrl', string>;

export interface NewestVideos {
  /**
   * `pageInfo` sits beside `nodes`. Its `endCursor` belongs to the same `language` and `first`
   * that were asked for, so keep both unchanged while paging.
   */
  readonly videos: Nodes<NewestVideo> & { readonly pageInfo?: Maybe<PageInfo> };
}

/** A page of the newest talks of every channel. */
export const NewestVideosDocument: TypedDocumentNode<
  NewestVideos,
  Fields<'first', number> & Fields<'after' | 'language', string>
> = gql`
  query newestVideos($first: Int, $after: String, $language: String) {
    videos(first: $first, after: $after, language: $language, channel: ALL) {
      nodes {
        id
        slug
        title
        description
        duration
        publishedAt
        recordedOn
        presenterDisplayName
        videoContext
        hlsUrl
        type {
          name
        }
        primaryImageSet {
          url
          aspectRatioName
        }
        speakers {
          nodes {
            id
            firstname
            lastname
            photoUrl
            whoTheyAre
            description
          }
        }
        topics {
          nodes {
            id
            name
          }
        }
        publishedSubtitleLanguages {
          nodes {
            internalLanguageCode
          }
        }
      }
      pageInfo {
        hasNextPage
        endCursor
      }
    }
  }
`;

/**
 * The query asks for `first: 1`, so `nodes` has at most one entry however many ids or slugs are
 * given. No `id` is selected, so Apollo keeps the entry under the query's arguments and not as a
 * shared talk entity. The `[true]` default of `isPublished` applies only when the variable is left
 * out, not when it is null.
 */
export interface PlayerData {
  /** `playerData` is JSON: the talk's streams. */
  readonly videos: Nodes<Fields<'playerData', string>>;
}

/** Of published talks only, unless `isPublished` says otherwise. */
export const PlayerDataDocument: TypedDocumentNode<
  PlayerData,
  Fields<'id', readonly number[]> &
    Fields<'slug', readonly string[]> &
    Fields<'language', string> &
    Fields<'isPublished', readonly boolean[]>
> = gql`
  query playerData($id: [Int!], $slug: [String!], $language: String, $isPublished: [Boolean!] = [true]) {
    videos(id: $id, slug: $slug, language: $language, isPublished: $isPublished, first: 1, channel: ALL) {
      nodes {
        playerData
      }
    }
  }
`;

/**
 * Every member is text, `date` and `timecode` included, so parse them before sorting or
 * calculating.
 */
export type Footnote = Fields<
  'author' | 'annotation' | 'date' | 'linkUrl' | 'source' | 'text' | 'timecode' | 'title' | 'category',
  string
>;

/**
 * Two independent root fields share one request. Either can be null while the other is filled, so
 * test them separately.
 */
export interface Transcript {
  readonly translation?: Maybe<
    TranslationInfo & {
      /**
       * Paragraphs group the cues. The list can be absent and so can the cues of one paragraph,
       * but a cue that is there has both its text and its time.
       */
      readonly paragraphs?: Maybe<
        readonly { readonly cues?: Maybe<readonly { readonly text: string; readonly time: number }[]> }[]
      >;
    }
  >;
  /**
   * Asked for beside the translation and not through it, so footnotes can still come when the talk
   * has no transcript in that language.
   */
  readonly video?: Maybe<{
    readonly id: string;
    readonly talkExtras?: Maybe<{ readonly footnotes?: Maybe<readonly Footnote[]> }>;
  }>;
}

/** A talk's transcript in one language, who made it, and the talk's footnotes. */
export const TranscriptDocument: TypedDocumentNode<
  Transcript,
  { readonly id: string | number; readonly language: string }
> = gql`
  query transcript($id: ID!, $language: String!) {
    translation(videoId: $id, language: $language) {
      ...TranslationInfo
      paragraphs {
        cues {
          text
          time
        }
      }
    }
    video(id: $id, language: $language) {
      id
      talkExtras {
        footnotes {
          author
          annotation
          date
          linkUrl
          source
          text
          timecode
          title
          category
        }
      }
    }
  }
  ${TranslationInfoFragmentDoc}
`;

/**
 * A single `video`, null when none is given back. The types make all the variables optional, so
 * the compiler won't notice a call that names neither `videoId` nor `slug`.
 */
export interface VideoDeeplinkData {
  readonly video?: Maybe<
    Fields<'id' | 'slug' | 'title' | 'description' | 'videoContext' | 'hlsUrl' | 'presenterDisplayName', string> & {
      readonly duration?: Maybe<number>;
      readonly publishedAt?: Maybe<string | number>;
      /**
       * Carries width and height besides the shape's name, unlike the pictures of the newest
       * talks, so a caller can also choose by size.
       */
      readonly primaryImageSet?: Maybe<
        readonly (Fields<'url' | 'aspectRatioName', string> & Fields<'width' | 'height', number>)[]
      >;
      /**
       * Adds the speaker's `title` to the common fields; code that takes a plain `SpeakerNode` can
       * use these entries as they are.
       */
      readonly speakers?: Nodes<SpeakerNode & Fields<'title', string>>;
      /**
       * Written out in the query instead of spreading the topic fragment, so there is no `slug` to
       * read here.
       */
      readonly learningProductTopic?: Maybe<Fields<'id' | 'name', string>>;
    }
  >;
}

/** One talk with all that the catalogue stores of it. */
export const VideoDeeplinkDataDocument: TypedDocumentNode<
  VideoDeeplinkData,
  Fields<'language' | 'slug', string> & Fields<'videoId', string | number> & Fields<'channelId', number>
> = gql`
  query videoDeeplinkData($language: String, $videoId: ID, $channelId: Int, $slug: String) {
    video(language: $language, id: $videoId, channelId: $channelId, slug: $slug) {
      videoContext
      description
      duration
      id
      slug
      title
      hlsUrl
      publishedAt
      presenterDisplayName
      primaryImageSet {
        url
        width
        height
        aspectRatioName
      }
      speakers {
        nodes {
          id
          firstname
          lastname
          photoUrl
          title
          whoTheyAre
          description
        }
      }
      learningProductTopic {
        id
        name
      }
    }
  }
`;

/**
 * The query's fixed `first: 50` sets the limit, so longer lists have to be split by the caller:
 * 120 ids take three requests, of 50, 50 and 20.
 */
export interface VideoTranslations {
  /**
   * The `id` ties a text to its talk. Match by it and not by position, since a node can be null
   * and the request's ids are numbers while this is text.
   */
  readonly videos: Nodes<{ readonly id: string } & Fields<'title' | 'description' | 'presenterDisplayName', string>>;
}

/** The texts of up to 50 talks in one language. */
export const VideoTranslationsDocument: TypedDocumentNode<
  VideoTranslations,
  Fields<'ids', readonly number[]> & Fields<'language', string>
> = gql`
  query videoTranslations($ids: [Int!], $language: String) {
    videos(id: $ids, language: $language, channel: ALL, first: 50) {
      nodes {
        id
        title
        description
        presenterDisplayName
      }
    }
  }
`;

/** What a screen can do with a query: watch it, watch it once asked to, or wait for it. */
function hooksOf<Data, Variables extends OperationVariables>(document: TypedDocumentNode<Data, Variables>) {
  // The data and variable types follow from the typed document, so callers don't repeat them. All
  // three call React hooks inside and are bound by the rules of hooks.
  return {
    // Spreading `undefined` gives an empty object, so Apollo gets a fresh options object whether
    // or not the caller passed one.
    query: (options?: QueryHookOptions<Data, Variables>) => useQuery(document, { ...options }),
    // Sends nothing by itself: the hook returns a function that starts the query, and variables
    // can be given to that call.
    lazy: (options?: LazyQueryHookOptions<Data, Variables>) => useLazyQuery(document, { ...options }),
    // Apollo's `skipToken` is a symbol. Spreading a symbol gives `{}`, which would turn "skip"
    // into "ask without variables", so it is handed over untouched.
    suspense: (options?: SkipToken | SuspenseQueryHookOptions<Data, Variables>) =>
      useSuspenseQuery(document, typeof options === 'symbol' ? options : { ...options }),
  };
}

/**
 * The renaming binds each hook to its query for good. A new query needs its own block like this
 * one, with names that are still free.
 */
export const {
  query: useLearningHubDonutDataQuery,
  lazy: useLearningHubDonutDataLazyQuery,
  suspense: useLearningHubDonutDataSuspenseQuery,
} = hooksOf(LearningHubDonutDataDocument);
/**
 * The id list is part of the cache key, order included: `[1, 2]` and `[2, 1]` are stored, and
 * asked for, separately.
 */
export const {
  query: usePaginatedVideosQuery,
  lazy: usePaginatedVideosLazyQuery,
  suspense: usePaginatedVideosSuspenseQuery,
} = hooksOf(PaginatedVideosDocument);
/**
 * The client's cache joins pages only for a field named `items`. A page of `videos` with another
 * `after` is stored by itself, so the caller has to join the pages.
 */
export const {
  query: useNewestVideosQuery,
  lazy: useNewestVideosLazyQuery,
  suspense: useNewestVideosSuspenseQuery,
} = hooksOf(NewestVideosDocument);
/**
 * Ids, slugs, language and publication state are all part of the cache key, so changing any of
 * them asks anew.
 */
export const {
  query: usePlayerDataQuery,
  lazy: usePlayerDataLazyQuery,
  suspense: usePlayerDataSuspenseQuery,
} = hooksOf(PlayerDataDocument);
/**
 * The document declares `$id` and `$language` as required without defaults. The options are
 * optional in the type, so the caller must see to it that both are given, or skip the query until
 * they are known.
 */
export const {
  query: useTranscriptQuery,
  lazy: useTranscriptLazyQuery,
  suspense: useTranscriptSuspenseQuery,
} = hooksOf(TranscriptDocument);
/**
 * For an address that is still being parsed, the lazy form lets the caller wait until it has an id
 * or a slug to pass.
 */
export const {
  query: useVideoDeeplinkDataQuery,
  lazy: useVideoDeeplinkDataLazyQuery,
  suspense: useVideoDeeplinkDataSuspenseQuery,
} = hooksOf(VideoDeeplinkDataDocument);
/**
 * The limit of 50 holds here as well: a screen with more talks has to divide its ids before it
 * calls one of these.
 */
export const {
  query: useVideoTranslationsQuery,
  lazy: useVideoTranslationsLazyQuery,
  suspense: useVideoTranslationsSuspenseQuery,
} = hooksOf(VideoTranslationsDocument);
