// The sample world in memory: what the content network, the devices API and GraphQL answer from.
// Rows carry the names of the change sets, so that the content network hands them out as they are.

export interface Row {
  readonly id: string;
  /** ms; with the catalogue's versions they decide what a diff brings. */
  readonly created_at: number;
  readonly updated_at: number;
}

/** One talk. Addresses: `https://images.vyk.example/talks/<id>.jpg`, `https://media.vyk.example/<id>/manifest.m3u8`. */
export interface TalkRow extends Row {
  readonly slug: string;
  readonly title: string;
  readonly description: string;
  /** The event at which it was given. */
  readonly context: string;
  readonly speaker_name: string;
  /** Seconds. */
  readonly duration: number;
  readonly filmed_timestamp: number;
  readonly published_timestamp: number;
  readonly image_url: string;
  /** The stream; empty for a talk that only YouTube plays. */
  readonly url: string;
  readonly media_slug: string;
  readonly media_type: 'video' | 'hls' | 'youtube';
  readonly youtube_identifier: string;
  readonly start_time: number;
  /** Language code to stream address; absent in a talk without dubs. */
  readonly dubbed_streams?: Readonly<Record<string, string>>;
  readonly has_dubbed_streams?: boolean;
  readonly subtitles_metadata_url?: string;
}

export interface SpeakerRow extends Row {
  readonly name: string;
  readonly bio: string;
  /** What they do, in a word or two. */
  readonly description: string;
  /** `https://images.vyk.example/speakers/<id>.jpg` */
  readonly image_url: string;
}

export interface LanguageRow extends Row {
  readonly index: number;
  readonly code: string;
  readonly name: string;
  readonly endonym: string;
}

export interface NamedRow extends Row {
  readonly index: number;
  readonly name: string;
}

export interface RibbonRow extends Row {
  readonly index: number;
  readonly title: string;
  readonly type: string;
}

export interface PodcastRow extends Row {
  readonly index: number;
  readonly title: string;
  readonly description: string;
  /** `https://images.vyk.example/podcasts/<id>.jpg` */
  readonly image_url: string;
  readonly image_url_16x9?: string;
  readonly last_published: number;
}

export interface EpisodeRow extends Row {
  readonly podcast_id: string;
  readonly index: number;
  readonly title: string;
  readonly description: string;
  readonly media_id: string;
  /** `https://media.vyk.example/podcasts/<id>.mp3` */
  readonly media_url: string;
  /** Seconds. */
  readonly duration: number;
  readonly published: number;
}

export interface TranslationRow extends Row {
  readonly video_id: string;
  readonly language_id: string;
  readonly title?: string;
  readonly description?: string;
  readonly speaker_name?: string;
}

interface LinkRow extends Row {
  readonly index: number;
  readonly video_id: string;
}

/** All rows of the world, under the names that a change set gives the tables. */
export interface CatalogueTables {
  readonly languages: readonly LanguageRow[];
  readonly topics: readonly NamedRow[];
  readonly topic_tags: readonly NamedRow[];
  readonly videos: readonly TalkRow[];
  readonly speakers: readonly SpeakerRow[];
  readonly video_speakers: readonly (LinkRow & { readonly speaker_id: string })[];
  readonly video_topic_tags: readonly (LinkRow & { readonly topic_tag_id: string })[];
  readonly video_languages: readonly (LinkRow & { readonly language_id: string })[];
  readonly related_videos: readonly (LinkRow & { readonly related_video_id: string })[];
  readonly ribbons: readonly RibbonRow[];
  readonly ribbon_videos: readonly (LinkRow & { readonly ribbon_id: string })[];
  readonly podcasts: readonly PodcastRow[];
  readonly podcast_episodes: readonly EpisodeRow[];
  /** Served in files of their own, one a language. */
  readonly translations: readonly TranslationRow[];
}

export type TableName = keyof CatalogueTables;

/** What is known of a talk beside its row. */
export interface TalkFacts {
  /** "VYK Talk", "Quenda Original" and so on. */
  readonly type: string;
  /** The language spoken in it. */
  readonly nativeLanguage: string;
  readonly views: number;
  /** The topic it counts for in the statistics of watching. */
  readonly learningTopic?: { readonly id: string; readonly name: string; readonly slug: string };
  /** False for a talk that only GraphQL knows: it and its links stay out of the change sets. */
  readonly isInSync: boolean;
}

export interface Catalogue {
  readonly tables: CatalogueTables;
  /** By talk id, one for each row of `videos`. */
  readonly facts: ReadonlyMap<string, TalkFacts>;
  /**
   * The cursors the content network knows, oldest first: the one that an app with the shipped file begins with, the
   * shipped state itself, then the current one. A diff holds the rows created or updated after its cursor.
   */
  readonly versions: readonly number[];
  /** Rows that were taken away after the first version. */
  readonly deleted: readonly { readonly table: TableName; readonly id: string; readonly at: number }[];
}

export interface CatalogueOptions {
  /** About 80 when left out; 7,000 for measuring. */
  readonly talks?: number;
  /** The newest talks are from this day; today when left out. */
  readonly now?: number;
}
