/**
 * The tables of the content database, under the names by which queries know them. The statements that create a file
 * (`ddl.ts`) are derived from here, so a column has one home.
 */
import { index, integer, type SQLiteColumn, sqliteTable, text } from 'drizzle-orm/sqlite-core';
import type { SqliteRemoteDatabase } from 'drizzle-orm/sqlite-proxy';
import type { SqliteConnection } from '@/platform/sqlite/types';

/** Content model to table name. Some models have no table of their own any more; the names outlived them. */
export const ModelTableName = {
  SailthruMotivator: 'sailthru_motivators',
  SailthruTopic: 'sailthru_topics',
  ExploreMotivator: 'explore_motivators',
  ExploreTopic: 'explore_topics',
  Language: 'languages',
  Playlist: 'playlists',
  PlaylistVideo: 'playlist_videos',
  Podcast: 'podcasts',
  PodcastEpisode: 'podcast_episodes',
  RelatedVideo: 'related_videos',
  RelatedVideoFromCache: 'related_videos_from_cache',
  RelatedVideoFromSync: 'related_videos_from_sync',
  Ribbon: 'ribbons',
  RibbonVideo: 'ribbon_videos',
  Speaker: 'speakers',
  SpeakerFromCache: 'speakers_from_cache',
  SpeakerFromSync: 'speakers_from_sync',
  Storage: 'storage',
  Topic: 'topics',
  TopicTag: 'topic_tags',
  UserList: 'user_lists',
  UserListVideo: 'user_list_videos',
  Video: 'videos',
  VideoFromSync: 'videos_from_sync',
  VideoFromCache: 'videos_from_cache',
  VideoLanguage: 'video_languages',
  VideoViewCount: 'video_views_count',
  VideoSpeaker: 'video_speakers',
  VideoSpeakerFromCache: 'video_speakers_from_cache',
  VideoSpeakerFromSync: 'video_speakers_from_sync',
  VideoTopicTag: 'video_topic_tags',
  VideoTopicTagFromCache: 'video_topic_tags_from_cache',
  VideoTopicTagFromSync: 'video_topic_tags_from_sync',
  VideoTranslation: 'video_translations',
} as const;

/**
 * Ids are text even where they look like numbers: SQLite stores a 7 written here as '7', and typed
 * queries compare with strings.
 */
const id = () => text('id').primaryKey();
/**
 * `index` is a keyword of SQL, so handwritten statements have to quote it. Nothing makes positions
 * unique; two rows may share one.
 */
const position = () => integer('index').notNull();
/** Times of a row's first and last write, in milliseconds since 1970. */
const times = () => ({ createdAt: integer('created_at').notNull(), updatedAt: integer('updated_at').notNull() });
/**
 * Uses the column's name in SQL, not the property: `publishedTimestamp` of `videos_from_sync`
 * gives `videos_from_sync_published_timestamp_idx`. `runMigrations` spells out the same pattern
 * for `has_dubbed_streams`; if only one of them changes, files end up with two indexes for one
 * column.
 */
const indexOn = (table: string, column: SQLiteColumn) => index(`${table}_${column.name}_idx`).on(column);

/**
 * Key-value pairs, with the key in `id`, such as 'downloadDetails_7' with the text '{}'. The seed
 * keeps its version here too, under 'vocari_seed_version'.
 */
export const storage = sqliteTable(ModelTableName.Storage, { id: id(), value: text('value').notNull(), ...times() });

export const sailthruMotivators = sqliteTable(
  ModelTableName.SailthruMotivator,
  { id: id(), index: position(), value: text('value').notNull(), ...times() },
  (table) => [indexOn(ModelTableName.SailthruMotivator, table.index)],
);

/**
 * Has no column that points to a row of `topics`; the two tables are independent of each other.
 */
export const sailthruTopics = sqliteTable(
  ModelTableName.SailthruTopic,
  { id: id(), index: position(), value: text('value').notNull(), ...times() },
  (table) => [indexOn(ModelTableName.SailthruTopic, table.index)],
);

/**
 * `code` and `id` are separate columns, and `code` has neither an index nor a rule that it be
 * unique.
 */
export const languages = sqliteTable(
  ModelTableName.Language,
  {
    id: id(),
    index: position(),
    code: text('code').notNull(),
    name: text('name').notNull(),
    endonym: text('endonym').notNull(),
    ...times(),
  },
  (table) => [indexOn(ModelTableName.Language, table.index)],
);

/**
 * Without an index on the position, reading playlists in order sorts them each time. `videoCount`
 * is a stored number of its own: no rule in the schema ties it to the rows of `playlist_videos`.
 */
export const playlists = sqliteTable(ModelTableName.Playlist, {
  id: id(),
  index: position(),
  title: text('title').notNull(),
  description: text('description').notNull(),
  imageUrl: text('image_url').notNull(),
  slug: text('slug').notNull(),
  duration: integer('duration').notNull(),
  videoCount: integer('video_count').notNull(),
  publishedAt: integer('published_at').notNull(),
  ...times(),
});

/**
 * Links by value only. No table of this schema declares a foreign key, so SQLite accepts an entry
 * for an unknown playlist, and deleting a playlist leaves its entries behind. The same pair may
 * also occur twice under different ids.
 */
export const playlistVideos = sqliteTable(
  ModelTableName.PlaylistVideo,
  {
    id: id(),
    index: position(),
    playlistId: text('playlist_id').notNull(),
    videoId: text('video_id').notNull(),
    ...times(),
  },
  (table) => [
    indexOn(ModelTableName.PlaylistVideo, table.playlistId),
    indexOn(ModelTableName.PlaylistVideo, table.videoId),
    indexOn(ModelTableName.PlaylistVideo, table.index),
  ],
);

/**
 * `runMigrations` cuts the list of tables right behind this one: it creates the first seven, adds
 * and fills the wide pictures, then creates the rest. `imageUrl16x9` may be null, as rows from
 * before the column have none. In such files the column stands last, in new ones in the middle, so
 * handwritten statements should name their columns.
 */
export const podcasts = sqliteTable(ModelTableName.Podcast, {
  id: id(),
  index: position(),
  title: text('title').notNull(),
  description: text('description').notNull(),
  imageUrl: text('image_url').notNull(),
  imageUrl16x9: text('image_url_16x9'),
  lastPublished: integer('last_published').notNull(),
  ...times(),
});

/**
 * The opening counts these rows by the table's SQL name for its log, and a failure there fails the
 * opening. Renaming the table means changing that statement too.
 */
export const podcastEpisodes = sqliteTable(
  ModelTableName.PodcastEpisode,
  {
    id: id(),
    podcastId: text('podcast_id').notNull(),
    index: position(),
    title: text('title').notNull(),
    description: text('description').notNull(),
    mediaId: text('media_id').notNull(),
    mediaUrl: text('media_url').notNull(),
    duration: integer('duration').notNull(),
    published: integer('published').notNull(),
    ...times(),
  },
  (table) => [
    indexOn(ModelTableName.PodcastEpisode, table.podcastId),
    indexOn(ModelTableName.PodcastEpisode, table.index),
  ],
);

/*
 * Five kinds of rows are kept twice: `…_from_sync` holds what the content sync delivers, `…_from_cache` what the app
 * learned on its own. Readers prefer the synced row.
 */

const relatedVideoColumns = () => ({
  id: id(),
  index: position(),
  videoId: text('video_id').notNull(),
  relatedVideoId: text('related_video_id').notNull(),
  ...times(),
});

/**
 * The columns are shared with the synced twin, but the indexes are listed for each table, so a new
 * one has to be added in both places. `relatedVideoId` has none: asking which talks point to a
 * given one reads the whole table.
 */
export const relatedVideosFromCache = sqliteTable(
  ModelTableName.RelatedVideoFromCache,
  relatedVideoColumns(),
  (table) => [
    indexOn(ModelTableName.RelatedVideoFromCache, table.videoId),
    indexOn(ModelTableName.RelatedVideoFromCache, table.index),
  ],
);

/**
 * An id is unique within one table only; the same id may stand here and in the cache, so a reader
 * of both has to expect pairs.
 */
export const relatedVideosFromSync = sqliteTable(
  ModelTableName.RelatedVideoFromSync,
  relatedVideoColumns(),
  (table) => [
    indexOn(ModelTableName.RelatedVideoFromSync, table.videoId),
    indexOn(ModelTableName.RelatedVideoFromSync, table.index),
  ],
);

export const ribbons = sqliteTable(ModelTableName.Ribbon, {
  id: id(),
  index: position(),
  title: text('title').notNull(),
  type: text('type').notNull(),
  ...times(),
});

/**
 * Unlike `playlist_videos` this has no index besides the primary key, so finding the videos of one
 * ribbon scans the table. Adding one raises the 34 that `open.test.ts` expects.
 */
export const ribbonVideos = sqliteTable(ModelTableName.RibbonVideo, {
  id: id(),
  index: position(),
  videoId: text('video_id').notNull(),
  ribbonId: text('ribbon_id').notNull(),
  ...times(),
});

/**
 * Every text is required, so a speaker without a bio needs an empty string, not null. `bio`,
 * `description` and `name` are also keys of the limits in `possibleText`, which returns fields it
 * does not know uncut.
 */
const speakerColumns = () => ({
  id: id(),
  bio: text('bio').notNull(),
  description: text('description').notNull(),
  imageUrl: text('image_url').notNull(),
  name: text('name').notNull(),
  ...times(),
});

export const speakersFromCache = sqliteTable(ModelTableName.SpeakerFromCache, speakerColumns());
export const speakersFromSync = sqliteTable(ModelTableName.SpeakerFromSync, speakerColumns());

/**
 * Tests insert rows by position, as in ('1', 0, 'Tides', 1, 1) for id, index, name and the two
 * times; a column put in between breaks them.
 */
export const topics = sqliteTable(
  ModelTableName.Topic,
  { id: id(), index: position(), name: text('name').notNull(), ...times() },
  (table) => [indexOn(ModelTableName.Topic, table.index)],
);

/**
 * Built like `topics` but with ids of its own; `topic_tag_id` in the link tables belongs to these.
 * A file from before the table gets it from the migrations.
 */
export const topicTags = sqliteTable(
  ModelTableName.TopicTag,
  { id: id(), index: position(), name: text('name').notNull(), ...times() },
  (table) => [indexOn(ModelTableName.TopicTag, table.index)],
);

/**
 * The required title also binds what is carried over from the earlier release: a list with a NULL
 * title cannot be stored here.
 */
export const userLists = sqliteTable(ModelTableName.UserList, {
  id: id(),
  title: text('title').notNull(),
  type: text('type').notNull(),
  ...times(),
});

/**
 * Can be searched from both sides: the entries of one list, or the lists that hold a given video.
 */
export const userListVideos = sqliteTable(
  ModelTableName.UserListVideo,
  { id: id(), index: position(), videoId: text('video_id').notNull(), listId: text('list_id').notNull(), ...times() },
  (table) => [
    indexOn(ModelTableName.UserListVideo, table.videoId),
    indexOn(ModelTableName.UserListVideo, table.listId),
    indexOn(ModelTableName.UserListVideo, table.index),
  ],
);

/**
 * Shared by both talk tables. A column added later must allow null or have a default, because
 * SQLite refuses to add a NOT NULL column without one to an existing table; hence the default of
 * `hasDubbedStreams`. It is a boolean in typed queries but 0 or 1 in statements sent through the
 * connection. A new column also has to reach existing files, since creating a table that is
 * already there changes nothing.
 */
const videoColumns = () => ({
  id: id(),
  context: text('context').notNull(),
  description: text('description').notNull(),
  /** Seconds. */
  duration: integer('duration').notNull(),
  filmedTimestamp: integer('filmed_timestamp').notNull(),
  imageUrl: text('image_url').notNull(),
  mediaSlug: text('media_slug').notNull(),
  mediaType: text('media_type').notNull(),
  publishedTimestamp: integer('published_timestamp').notNull(),
  slug: text('slug').notNull(),
  speakerName: text('speaker_name').notNull(),
  title: text('title').notNull(),
  url: text('url').notNull(),
  videoId: text('video_id').notNull(),
  startTime: integer('start_time').notNull(),
  youtubeIdentifier: text('youtube_identifier').notNull(),
  ...times(),
  // Added to files that are already out there, hence behind the times.
  dubbedStreams: text('dubbed_streams'),
  hasDubbedStreams: integer('has_dubbed_streams', { mode: 'boolean' }).notNull().default(false),
  subtitlesMetadataUrl: text('subtitles_metadata_url'),
});

/**
 * Of the two indexes, the one on `hasDubbedStreams` is also made in the strict part of
 * `runMigrations`, where a failure stops the opening. The one on the publishing time comes with
 * the rest, whose failure is only reported.
 */
export const videosFromCache = sqliteTable(ModelTableName.VideoFromCache, videoColumns(), (table) => [
  indexOn(ModelTableName.VideoFromCache, table.publishedTimestamp),
  indexOn(ModelTableName.VideoFromCache, table.hasDubbedStreams),
]);

/**
 * `runMigrations` adds the later columns to this table and its twin alike, so both keep the shape
 * that `videoColumns` gives them.
 */
export const videosFromSync = sqliteTable(ModelTableName.VideoFromSync, videoColumns(), (table) => [
  indexOn(ModelTableName.VideoFromSync, table.publishedTimestamp),
  indexOn(ModelTableName.VideoFromSync, table.hasDubbedStreams),
]);

/**
 * One row for each pairing of a talk and a language, indexed from both sides. The pair itself is
 * not unique, only the id.
 */
export const videoLanguages = sqliteTable(
  ModelTableName.VideoLanguage,
  {
    id: id(),
    index: position(),
    videoId: text('video_id').notNull(),
    languageId: text('language_id').notNull(),
    ...times(),
  },
  (table) => [
    indexOn(ModelTableName.VideoLanguage, table.videoId),
    indexOn(ModelTableName.VideoLanguage, table.languageId),
    indexOn(ModelTableName.VideoLanguage, table.index),
  ],
);

/**
 * Has no `video_id`: the row's own id is all that tells whose count it is, so there is at most one
 * count for each id.
 */
export const videoViewCount = sqliteTable(ModelTableName.VideoViewCount, {
  id: id(),
  viewCount: integer('view_count').notNull(),
  ...times(),
});

/**
 * A link with a position, so that a talk can have several speakers in a fixed order and a speaker
 * several talks.
 */
const videoSpeakerColumns = () => ({
  id: id(),
  index: position(),
  videoId: text('video_id').notNull(),
  speakerId: text('speaker_id').notNull(),
  ...times(),
});

/**
 * Indexed for the way from a talk to its speakers. The other way, from a speaker to the talks, has
 * no index and reads every row.
 */
export const videoSpeakersFromCache = sqliteTable(
  ModelTableName.VideoSpeakerFromCache,
  videoSpeakerColumns(),
  (table) => [
    indexOn(ModelTableName.VideoSpeakerFromCache, table.videoId),
    indexOn(ModelTableName.VideoSpeakerFromCache, table.index),
  ],
);

export const videoSpeakersFromSync = sqliteTable(
  ModelTableName.VideoSpeakerFromSync,
  videoSpeakerColumns(),
  (table) => [
    indexOn(ModelTableName.VideoSpeakerFromSync, table.videoId),
    indexOn(ModelTableName.VideoSpeakerFromSync, table.index),
  ],
);

/**
 * Same pattern as the speaker links: the tag's name is not repeated here but has to be looked up
 * in `topic_tags`.
 */
const videoTopicTagColumns = () => ({
  id: id(),
  index: position(),
  videoId: text('video_id').notNull(),
  topicTagId: text('topic_tag_id').notNull(),
  ...times(),
});

export const videoTopicTagsFromCache = sqliteTable(
  ModelTableName.VideoTopicTagFromCache,
  videoTopicTagColumns(),
  (table) => [
    indexOn(ModelTableName.VideoTopicTagFromCache, table.videoId),
    indexOn(ModelTableName.VideoTopicTagFromCache, table.index),
  ],
);

/**
 * As with the speakers, the index leads from a talk to its tags, not from a tag to its talks.
 */
export const videoTopicTagsFromSync = sqliteTable(
  ModelTableName.VideoTopicTagFromSync,
  videoTopicTagColumns(),
  (table) => [
    indexOn(ModelTableName.VideoTopicTagFromSync, table.videoId),
    indexOn(ModelTableName.VideoTopicTagFromSync, table.index),
  ],
);

/**
 * Title, description and speaker name may be null here, though they are required for the talk
 * itself, so a row can hold a partial translation and readers have to cope with each gap. Nothing
 * stops two rows for the same talk and language.
 */
export const videoTranslations = sqliteTable(
  ModelTableName.VideoTranslation,
  {
    id: id(),
    videoId: text('video_id').notNull(),
    languageId: text('language_id').notNull(),
    description: text('description'),
    title: text('title'),
    speakerName: text('speaker_name'),
    ...times(),
  },
  (table) => [
    indexOn(ModelTableName.VideoTranslation, table.videoId),
    indexOn(ModelTableName.VideoTranslation, table.languageId),
  ],
);

/**
 * Named directly, without an entry in `ModelTableName`. SQLite sees the two JSON columns as plain
 * text and does not check them, so writers have to serialise and readers to parse. `downloadSize`
 * is text as well, and may be null; sorting by it compares characters, which puts '10' before '9'.
 */
export const downloadedTalks = sqliteTable('downloaded_talks', {
  id: id(),
  title: text('title').notNull(),
  speakerName: text('speaker_name').notNull(),
  downloadType: text('download_type').notNull(),
  videoLocalUri: text('video_local_uri').notNull(),
  absolutePath: text('absolute_path').notNull(),
  downloadSize: text('download_size'),
  /** JSON: the codes of the subtitle languages. */
  availableSubtitles: text('available_subtitles').notNull(),
  /** JSON: subtitle language code to the path of its file. */
  subtitleUris: text('subtitle_uris').notNull(),
  ...times(),
});

/** All tables, in the order in which they and their indexes are created. */
export const schema = {
  storage,
  sailthruMotivators,
  sailthruTopics,
  languages,
  playlists,
  playlistVideos,
  podcasts,
  podcastEpisodes,
  relatedVideosFromCache,
  relatedVideosFromSync,
  ribbons,
  ribbonVideos,
  speakersFromCache,
  speakersFromSync,
  topics,
  topicTags,
  userLists,
  userListVideos,
  videosFromCache,
  videosFromSync,
  videoLanguages,
  videoViewCount,
  videoSpeakersFromCache,
  videoSpeakersFromSync,
  videoTopicTagsFromCache,
  videoTopicTagsFromSync,
  videoTranslations,
  downloadedTalks,
} as const;

/**
 * The handle of the content database: typed queries, the connection under them for statements that carry many rows, and
 * the tables for those who get no more than a handle.
 * Several statements that belong together go through `batch`; `transaction` would let other queries slip in between.
 */
export type LiveStoreDatabase = Omit<SqliteRemoteDatabase<typeof schema>, 'transaction'> & {
  /**
   * Gives rows as bare arrays in the order of the SELECT, such as [[29]] for a count, without the
   * property names and conversions of typed queries. All holders of the handle share it, so
   * closing it ends the database for everyone.
   */
  readonly connection: SqliteConnection;
  /**
   * The same objects as in `schema`, so conditions built with either fit the same queries.
   */
  readonly tables: typeof schema;
};
