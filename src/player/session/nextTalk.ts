/** The talk that plays next: known while the present one plays, got ready, and begun without a new start. */
export interface NextVideoData {
  readonly id: string;
  readonly url: string;
  readonly title?: string;
  readonly thumbnailUrl?: string;
  readonly artist?: string;
  readonly description?: string;
  readonly youtubeIdentifier?: string;
}

export interface NextTalk {
  readonly nextVideoData: NextVideoData | undefined;
  /** What the next talk will play, once that is known. */
  readonly nextResolvedUri: string | undefined;
  watchNext(): Promise<void>;
  /** Whether the session took over the talk that the device's player went on to by itself. */
  onNativeAutoAdvance(uri: string): boolean;
}

// not built yet: the next talk.
export const createNextTalk = (): NextTalk => ({
  nextVideoData: undefined,
  nextResolvedUri: undefined,
  watchNext: () => Promise.resolve(),
  onNativeAutoAdvance: () => false,
});
