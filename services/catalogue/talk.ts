export interface Speaker {
  readonly name: string;
  /** "Oceanographer" */
  readonly role: string;
  readonly bio: string;
}

/** One talk as the generator thinks of it, before it becomes rows. */
export interface Talk {
  readonly id: string;
  readonly slug: string;
  readonly title: string;
  readonly description: string;
  readonly speakers: readonly Speaker[];
  readonly topics: readonly string[];
  readonly event: string;
  readonly durationSec: number;
  readonly publishedMs: number;
  /** 0 when nobody knows. */
  readonly filmedMs: number;
  /** The language spoken. */
  readonly language: string;
  /** Codes of the subtitles. */
  readonly subtitles: readonly string[];
  readonly dubs?: Readonly<Record<string, string>>;
  readonly kind: string;
  readonly youtube?: string;
  readonly hasPicture: boolean;
  readonly views: number;
  /** A talk may be newer than the state that ships with the app, or have gone since. */
  readonly presence: 'always' | 'new' | 'withdrawn' | 'graphqlOnly';
  readonly shippedTitle?: string;
}

export const DAY_MS = 86_400_000;

/** When the database that ships with the app was exported. */
export const SHIPPED_AT = Date.UTC(2026, 6, 1);
