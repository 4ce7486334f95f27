import { useDownloadStore } from '@/account/stores/downloads';
import { useVideosProgressStore } from '@/account/stores/progress';
import { getLiveStoreDatabase } from '@/data/database/front';
import { resolveInitialDubbedUri } from '@/data/dubbing/initialStream';
import type { VideoRecord } from '@/data/queries/videos';
import { prepareVideo } from '@/platform/videoView';
import type { PreparedVideo } from '@/platform/videoView/types';
import { isResumable, resolveDownloadedSource } from './rules';

/** By the id of the talk. */
const prepared = new Map<string, PreparedVideo>();

/**
 * Gets the beginning of a talk ready while its user still looks at its page, so that a press of play shows a moving
 * picture at once. Returns the way to call it off.
 */
export function prepareTalk({ id, url, duration }: VideoRecord): () => void {
  const { downloads, internalServerUrl } = useDownloadStore.getState();
  // What is on the device is there at once.
  if (!url || resolveDownloadedSource(id, downloads, internalServerUrl)) return () => {};
  let isWanted = true;
  let video: PreparedVideo | undefined;
  void findStream(id, url).then((uri) => {
    if (!isWanted) return;
    const progress = useVideosProgressStore.getState().progress[id];
    video = prepareVideo({ uri, startSec: isResumable(progress) ? progress * (duration ?? 0) : 0 });
    prepared.set(id, video);
  });
  return () => {
    isWanted = false;
    video?.callOff();
    if (prepared.get(id) === video) prepared.delete(id);
  };
}

/** The talk is about to be played: its picture moves while its player is still being drawn. */
export const beginPreparedTalk = (talkId: string): void => prepared.get(talkId)?.begin();

/** The talk is about to be played from elsewhere than it was got ready for. */
export const callOffPreparedTalk = (talkId: string): void => prepared.get(talkId)?.callOff();

const findStream = async (id: string, url: string) =>
  resolveInitialDubbedUri(await getLiveStoreDatabase(), id, url, { isTrial: true });
