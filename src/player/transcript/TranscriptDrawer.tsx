import type { Ref } from 'react';
import type { VideoRecord } from '@/data/queries/videos';

/** Whether transcripts can be read at all: until then no screen asks for them or offers them. */
export const OFFERS_TRANSCRIPTS: boolean = false;

export interface TranscriptDrawerHandle {
  expand(): void;
}

interface Props {
  readonly video: VideoRecord;
  readonly ref?: Ref<TranscriptDrawerHandle>;
}

// not built yet: a talk's transcript in a sheet over its page.
export const TranscriptDrawer = (_props: Props): null => null;
