/** What a player's analytics events say of the talk or episode that plays; absent fields are not sent. */
export interface PlayerMetadata {
  readonly talk_id?: string;
  readonly talk_slug?: string;
  readonly media_type?: 'VIDEO' | 'PODCAST';
  readonly video_topics?: readonly string[];
  readonly video_post_date?: Date;
  readonly content_discovery_context?: string;
  readonly pellmark_context?: string;
  readonly recommendation_id?: string;
  readonly episode_id?: string;
  readonly episode_title?: string;
  readonly podcast_name?: string;
}

/** One entry of a player's playlist. */
export interface PlaylistItem {
  readonly id: string | number;
  readonly mediaUrl: string | undefined;
  readonly youtubeIdentifier?: string;
  readonly title: string;
  readonly slug: string;
  readonly description: string;
  readonly mediaType: 'video' | 'podcast';
  readonly imageUrl: string;
  readonly artwork: string;
  /** In seconds; 0 when nobody knows. */
  readonly duration: number;
  readonly speakers?: string;
  /** From 0 to 1. */
  readonly initialProgress: number;
  readonly metadata?: PlayerMetadata;
}

export interface Recommendation {
  readonly id: string | number;
  readonly recommendationToken?: string | null;
}

/** Under which circumstances a talk was opened; every talk that follows it inherits them. */
export interface PlaylistContext {
  readonly recommendedList: readonly Recommendation[];
  readonly isAuthenticated: boolean;
  /** The page and ribbon that led to the talk. */
  readonly sourceContext?: string;
}
