import type { DownloadItem, StillToCome } from '@/account/stores/downloads';
import { files } from '@/platform/files';
import { type PausePartners, pause } from '@/platform/pause';
import { transfers } from '@/platform/transfers';
import { isBusy, MOST_TRIES, restMs } from '@/platform/transfers/tries';
import { mayUseConnection, type QueueConditions } from './conditions';
import { ensureDirectoryExists, THUMBNAIL_FILE, talkFolder } from './files';
import { isSuccess } from './mp4';
import { downloadSubtitleVtts } from './subtitles';

/** Fetches what comes beside a film, its picture and its subtitles. They hold up neither the film nor the next talk. */
export interface Companions {
  /** For talks that have not had their try yet, and for one whose film has come since its try: the line is there now. */
  fetch(arrived?: string): void;
  /** For all talks that lack something: the connection is another one, or somebody looks at the app again. */
  fetchAgain(): void;
  /** Ends when nothing of that talk is written any more. */
  leave(id: string): Promise<void>;
}

export interface CompanionPartners extends PausePartners {
  readonly list: () => readonly DownloadItem[];
  readonly change: (id: string, fields: Partial<DownloadItem>) => void;
  readonly conditions: { current(): QueueConditions };
  /** The files of such a talk are about to go; if it is wanted again, it begins after that. */
  readonly isLeaving: (id: string) => boolean;
  /** The listener's own, in lower case. */
  readonly languages: () => readonly string[];
  /** Brings the file of facts in a whole talk's folder up to date. Never rejects. */
  readonly writeFacts: (id: string) => Promise<void>;
}

const HEAD_START_MS = 250; // on a fast line thirty subtitle files would take as long as the film

const isSubtitled = ({ downloadType, isLegacy }: DownloadItem) => downloadType === 'MP4' && !isLegacy;

/** Talks of earlier versions don't say what they lack: those without any subtitles are worth a question. */
const lackOf = (item: DownloadItem): StillToCome =>
  item.stillToCome ?? (isSubtitled(item) && !item.availableSubtitles?.length ? { subtitles: 'all' } : {});

function isIncomplete(item: DownloadItem): boolean {
  const { picture, subtitles } = lackOf(item);
  // The folder of a stream is made anew while it loads.
  const hasFolder = item.state === 'DONE' || (item.state === 'DOWNLOADING' && item.downloadType === 'MP4');
  return hasFolder && Boolean(picture || subtitles?.length);
}

export function createCompanions(partners: CompanionPartners): Companions {
  const { list, change, conditions, isLeaving, languages, writeFacts } = partners;
  const tried = new Set<string>();
  let present: { readonly id: string; readonly stop: AbortController; readonly ended: Promise<void> } | undefined;
  /** Of what failed, since the last talk that came or the last chance. */
  let tries = 0;
  let nextTry: ReturnType<typeof setTimeout> | undefined;

  const find = (id: string) => list().find((item) => item.id === id);
  const mayLoad = (item: DownloadItem | undefined) => item && mayUseConnection(item, conditions.current());

  function fetchNext(): void {
    if (present) return;
    const wanted = list().filter((each) => !isLeaving(each.id) && isIncomplete(each) && mayLoad(each));
    const item = wanted.find(({ id }) => !tried.has(id));
    if (!item) {
      tryAgain(wanted);
      return;
    }
    tried.add(item.id);
    const stop = new AbortController();
    const ended = complete(item, stop.signal).then(() => {
      present = undefined;
      fetchNext();
    });
    present = { id: item.id, stop, ended };
  }

  /** Asks for one talk at a time: a busy service has enough to do. Once that one is whole, the others follow. */
  function tryAgain(wanted: readonly DownloadItem[]): void {
    const item = wanted[tries % wanted.length];
    if (!item || nextTry || tries >= MOST_TRIES) return;
    nextTry = setTimeout(() => {
      nextTry = undefined;
      tried.delete(item.id);
      fetchNext();
    }, restMs(tries++));
  }

  function countAnew(): void {
    clearTimeout(nextTry);
    nextTry = undefined;
    tries = 0;
  }

  async function complete(item: DownloadItem, signal: AbortSignal): Promise<void> {
    const { id, absolutePath: folder = talkFolder(id), availableSubtitles = [] } = item;
    let lack = lackOf(item);
    const note = (fields: Partial<DownloadItem>, stillToCome: StillToCome) => {
      lack = { ...lack, ...stillToCome };
      if (!signal.aborted && find(id)) change(id, { ...fields, stillToCome: lack });
    };
    const { picture, subtitles } = lack;
    const fetchPicture = async () => {
      if (!picture) return;
      const found = await downloadPicture(picture, `${folder}/${THUMBNAIL_FILE}`, signal);
      if (found) note(found, { picture: undefined });
    };
    const fetchSubtitles = async () => {
      if (!subtitles?.length) return;
      if (item.state === 'DOWNLOADING') await pause(HEAD_START_MS, partners);
      if (signal.aborted) return;
      await downloadSubtitleVtts(id, folder, {
        present: availableSubtitles,
        preferred: languages(),
        signal,
        async onNews({ available, missing }) {
          note({ availableSubtitles: available }, { subtitles: missing });
          await writeFacts(id);
        },
      });
    };
    try {
      await ensureDirectoryExists(folder);
      if (signal.aborted) return;
      await Promise.all([fetchPicture(), fetchSubtitles()]);
      // The services are there again, also for those that failed before.
      if (!lack.picture && !lack.subtitles?.length) tried.clear();
    } catch (error) {
      console.warn('[DownloadStore] Picture or subtitles are missing:', id, error);
    }
  }

  return {
    fetch(arrived) {
      if (arrived && present?.id !== arrived) tried.delete(arrived);
      countAnew();
      fetchNext();
    },
    fetchAgain() {
      tried.clear();
      countAnew();
      if (present && !mayLoad(find(present.id))) present.stop.abort();
      fetchNext();
    },
    async leave(id) {
      if (present?.id === id) {
        present.stop.abort();
        await present.ended;
      }
      tried.delete(id);
    },
  };
}

/** What the record gains, nothing for a talk that has no picture; undefined when it can't be had now. */
async function downloadPicture(
  url: string,
  file: string,
  signal: AbortSignal,
): Promise<Partial<DownloadItem> | undefined> {
  const transfer = transfers.start({ url, file, isMedia: true });
  signal.addEventListener('abort', transfer.cancel);
  const end = await transfer.ended.catch(() => undefined);
  if (!end || isBusy(end.status)) return undefined;
  const { size = 0 } = await files.read(file);
  return isSuccess(end.status) && size > 0 ? { imageUrlLocal: file, thumbnailComplete: true } : {};
}
