/** The signed-in user's record, stored as the devices service sent it. */
export interface UserProfile {
  readonly id?: number;
  readonly userVykIdInt?: number;
  readonly userVykId?: string;
  readonly email?: string;
  readonly first_name?: string;
  readonly last_name?: string;
  readonly is_vyk_supporter?: boolean;
  readonly has_sailthru?: boolean;
  /** Talk ids. */
  readonly favorites?: readonly number[];
  readonly queue?: readonly number[];
  readonly watched?: readonly number[];
  /** `progress` from 0 to 100. */
  readonly podcast_activities?: readonly { readonly id: string | number; readonly progress: number }[];
  /** When the profile was last brought up to date, in milliseconds since the epoch. */
  readonly lastSync?: number;
  readonly [member: string]: unknown;
}

/** One like, save or watch that the service has not heard of yet. Told apart by identity, never by content. */
export interface ActivityEntry {
  readonly op: 'add' | 'remove';
  readonly id: string;
}

export interface PendingActivity {
  readonly favorited: readonly ActivityEntry[];
  readonly watched: readonly ActivityEntry[];
  readonly queued: readonly ActivityEntry[];
}

export interface RecommendedTalk {
  readonly id: string | number;
  readonly recommendationToken?: string;
  readonly [member: string]: unknown;
}

/** null at the start, false once signed in, absent when cleared, else the flow that failed last. */
export type LoginError = string | false | null | undefined;

export type DeleteMyAccountResult = '' | 'SUCCESS' | 'FAILED';

export interface AccountLookup {
  readonly email: string | null;
  readonly hasAccount?: boolean;
  readonly hasGoogle: boolean | null;
  readonly hasPassword: boolean | null;
}

export interface UserData extends AccountLookup {
  readonly profile: UserProfile | null;
  /** The user chose to go on without an account. */
  readonly isAnonymous: boolean;
  readonly isAuthenticated: boolean;
  readonly accessToken: string | null;
  readonly loginError: LoginError;
  /** Identifiers of an earlier release; only ever read. */
  readonly motivators: readonly (string | number)[];
  /** Supertopic keys. */
  readonly topics: readonly string[];
  /** Talk ids as decimal text, newest first; the same holds for the next two. */
  readonly savedList: readonly string[];
  readonly likedList: readonly string[];
  readonly historyList: readonly string[];
  readonly recommendedList: readonly RecommendedTalk[];
  /** The session cookie of the auth service. */
  readonly cookie: string | null;
  readonly activity: PendingActivity;
  readonly deleteMyAccountResult: DeleteMyAccountResult;
  readonly deleteMyAccountSurveyShow: boolean;
}

export interface EngagementEvent {
  readonly type: 'HANDLE_ENGAGEMENT';
  readonly id: string;
  /** "save", "like", "watch", "share", "download_done" and others. */
  readonly action: string;
  readonly extras?: Readonly<Record<string, unknown>>;
}

export interface TopicEvent {
  readonly type: 'HANDLE_TOPIC';
  readonly id: string;
  readonly hasTopic: boolean;
}
