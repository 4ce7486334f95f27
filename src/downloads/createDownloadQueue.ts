/** The talks on their way to the device, one after the other, and off it again. */
import {
  type DownloadItem,
  type DownloadState,
  type DownloadWork,
  listEligible,
  type QueueParams,
  REST_MS,
  type StartDownload,
} from '@/account/stores/downloads';
import { withTimeout } from '@/core/withTimeout';
import { DOWNLOAD_SERVICE } from '@/data/services/endpoints';
import type { AppState } from '@/platform/appState/types';
import type { ConnectivityFacility } from '@/platform/connectivity/types';
import { NoRoomError } from '@/platform/files/noRoom';
import type { Observable } from '@/platform/observable';
import { pause } from '@/platform/pause';
import type { Transfer } from '@/platform/transfers/types';
import { createCompanions } from './companions';
import { mayUseConnection, type QueueConditions } from './conditions';
import { downloadTalk, type TalkOrder } from './download';
import { talkFolder, writeMetadata } from './files';
import { forgetBeginning, RefusalError } from './mp4';
import { createProgress } from './progress';
import { removeFiles, removeMetadata } from './removal';

const SAVE_LIMIT_MS = 5_000;
const NOTHING_YET = 0.001;
const NOTICE_MS = 500; // a device notices a moment after its sockets that it is offline

export interface QueuePartners {
  readonly store: {
    getState(): DownloadState;
    setState(change: Partial<DownloadState>): void;
    subscribe(listener: (state: DownloadState, before: DownloadState) => void): () => void;
    readonly persist: { saved(): Promise<void> };
  };
  /** Makes stored records and the files on the device agree. Never rejects. */
  readonly prepare: () => Promise<void>;
  readonly conditions: { current(): QueueConditions; subscribe(listener: () => void): () => void };
  readonly connectivity: Pick<ConnectivityFacility, 'current' | 'refresh'>;
  readonly appState: Observable<AppState>;
  readonly getVideoRecord: QueueParams['getVideoRecord'];
  /** Keeps what the catalogue says of a talk with its film. */
  readonly keepTalk: (id: string) => Promise<void>;
  readonly languages: () => readonly string[];
  readonly tellOfEnd: (item: DownloadItem) => void;
  readonly tellOfFullDevice: () => void;
}

export interface DownloadQueue extends DownloadWork {
  /** Follows the store, the connection and the app's state, and begins what may begin. Returns the way to stop. */
  start(): () => void;
  /** Begins the next talk, if one may begin now and somebody looks at the app. */
  look(): Promise<void>;
}

interface Run {
  readonly id: string;
  readonly transfers: Set<Transfer>;
  /** When nothing of it writes any more. */
  ended: Promise<unknown>;
}

export function createDownloadQueue(partners: QueuePartners): DownloadQueue {
  const { conditions, connectivity, appState } = partners;
  const { getState: store, setState, subscribe, persist } = partners.store;
  const companions = createCompanions({
    appState,
    connectivity,
    list: () => Object.values(store().downloads),
    change,
    conditions,
    isLeaving: (id) => farewells.has(id),
    languages: partners.languages,
    writeFacts,
  });
  /** The run that may change the store. One that was cancelled may still be on its way out. */
  let present: Run | undefined;
  /** Work on the files of a talk that is no longer its present run; the next run of the same talk comes after that. */
  const farewells = new Map<string, Promise<void>>();
  /** Talks whose last try failed while nobody looked at the app. */
  const failedUnseen = new Set<string>();
  /** The place is taken before the first wait: two looks would otherwise load one talk into one file. */
  let isLooking = false;
  let isAskedAgain = false;
  /** From the first talk to the last one, whoever looks at the app and however often the connection goes. */
  let isUnderWay = false;
  let preparation: Promise<void> | undefined;
  let factsWritten = Promise.resolve();

  /** The download counts: it was neither cancelled nor removed. To be asked after each wait. */
  const isPresent = (run: Run) => present === run && run.id in store().downloads;

  function change(id: string, fields: Partial<DownloadItem>, others: { readonly isOver?: boolean } = {}): void {
    const { downloads } = store();
    setState({
      ...(others.isOver && { currentDownloadId: null, isDownloading: false }),
      downloads: { ...downloads, [id]: { ...downloads[id], ...fields, id } },
    });
  }

  const initialize = () => {
    preparation ??= partners.prepare();
    return preparation;
  };

  async function processQueue(params: QueueParams): Promise<void> {
    const { isDownloading, isInitialized } = store();
    if (isDownloading || !isInitialized || !params.networkConnected) return;
    isAskedAgain = isLooking;
    if (isLooking) return;
    isLooking = true;
    const started = await beginNext(params);
    isLooking = false;
    await started?.ended;
    // What held at the beginning may hold no longer: Wi-Fi is gone, a setting was changed.
    if (started || isAskedAgain) void processQueue({ ...params, ...conditions.current() });
  }

  /** Talks that the catalogue lacks, or that fail before they begin, hold up nobody. */
  async function beginNext(params: QueueParams): Promise<{ readonly ended: Promise<unknown> } | undefined> {
    const { videoResolution, getVideoRecord } = params;
    for (const item of listEligible(store().downloads)) {
      if (!mayUseConnection(item, params)) return undefined;
      const { id, expensive } = item;
      try {
        const video = await getVideoRecord(id);
        if (!(id in store().downloads)) continue;
        if (!mayUseConnection(item, conditions.current())) return undefined;
        if (!video) {
          console.log('[DownloadStore] Video not found:', id);
          continue;
        }
        const url = DOWNLOAD_SERVICE.buildTalkUrl(id, videoResolution);
        return { ended: startDownload(id, talkFolder(id), video.imageUrl, url, expensive, videoResolution, 'MP4') };
      } catch (error) {
        console.error('[DownloadStore] Process queue error:', error);
        change(id, { state: 'FAILED', retryAt: Date.now() + REST_MS });
      }
    }
    isUnderWay = false;
    return undefined;
  }

  const startDownload: StartDownload = async (
    id,
    destination,
    thumbnailUrl,
    url,
    expensive = false,
    resolution = 'HD',
    type = 'HLS',
  ) => {
    if (present && isPresent(present)) return false;
    const run: Run = { id: String(id), transfers: new Set(), ended: Promise.resolve() };
    const known = store().downloads[run.id];
    present = run;
    isUnderWay = true;
    setState({ currentDownloadId: run.id, isDownloading: true });
    change(run.id, {
      state: 'DOWNLOADING',
      downloadProgress: known?.downloadProgress ?? NOTHING_YET,
      downloadType: type,
      thumbnailBytes: 0,
      videoBytes: 0,
      totalBytes: 0,
      expensive,
      thumbnailComplete: false,
      videoComplete: false,
      stillToCome: known?.stillToCome ?? {
        ...(thumbnailUrl && { picture: thumbnailUrl }),
        ...(type === 'MP4' && { subtitles: 'all' }),
      },
    });
    const isKept = load(run, {
      id: run.id,
      destination,
      url,
      resolution,
      type,
      keepTalk: () => partners.keepTalk(run.id).catch(() => {}),
      isAborted: () => !isPresent(run),
      addTask: (transfer) => void run.transfers.add(transfer),
      onProgress: createProgress(
        () => store().downloads[run.id]?.downloadProgress ?? 0,
        (downloadProgress) => isPresent(run) && change(run.id, { downloadProgress }),
      ),
    });
    run.ended = isKept;
    return isKept;
  };

  async function load(run: Run, order: TalkOrder): Promise<boolean> {
    const { id } = run;
    try {
      const farewell = farewells.get(id);
      if (farewell) await farewell;
      if (!isPresent(run)) return await leave(run);
      const film = downloadTalk(order);
      companions.fetch();
      const facts = await film;
      if (!isPresent(run)) return await leave(run);
      present = undefined;
      failedUnseen.delete(id);
      change(
        id,
        {
          ...facts,
          downloadProgress: 1,
          state: 'DONE',
          retryAt: undefined,
          thumbnailComplete: true,
          videoComplete: true,
        },
        { isOver: true },
      );
      partners.tellOfEnd({ ...store().downloads[id], id });
      companions.fetch(id);
      // Until then a film counts as a beginning, which only lacks nothing.
      await writeFacts(id);
      await forgetBeginning(order.destination);
      return true;
    } catch (error) {
      if (!isPresent(run)) return leave(run);
      await fail(run, error);
      return false;
    }
  }

  /** One after the other, and each as things stand by then: the last one always holds. */
  function writeFacts(id: string): Promise<void> {
    factsWritten = factsWritten.then(async () => {
      const item = store().downloads[id];
      if (item?.state === 'DONE') await writeMetadata(item);
    });
    return factsWritten;
  }

  /** Ends when none of them writes any more. */
  async function stopTransfers({ transfers }: Run): Promise<void> {
    for (const transfer of transfers) transfer.cancel();
    await Promise.allSettled([...transfers].map(({ ended }) => ended));
  }

  async function leave(run: Run): Promise<false> {
    console.log('[DownloadStore] Download cancelled:', run.id);
    if (present === run) present = undefined;
    await stopTransfers(run);
    return false;
  }

  async function fail(run: Run, error: unknown): Promise<void> {
    console.error('[DownloadStore] Download failed:', error);
    await stopTransfers(run);
    const isFull = error instanceof NoRoomError;
    // A full device gets its room back before anything else is written.
    if (isFull) await giveRoomBack(run.id);
    else if (!(error instanceof RefusalError) && (await isOffline()) && isPresent(run)) return postpone(run);
    if (!isPresent(run)) return;
    present = undefined;
    const isSeen = appState.current() === 'active';
    const rests = isSeen || isFull || failedUnseen.has(run.id);
    if (isSeen) failedUnseen.delete(run.id);
    else failedUnseen.add(run.id);
    const isNewlyFull = isFull && !store().downloads[run.id]?.isTooLarge;
    change(
      run.id,
      {
        downloadProgress: NOTHING_YET,
        state: isSeen || isFull ? 'FAILED' : 'PENDING',
        retryAt: rests ? Date.now() + REST_MS : undefined,
        ...(isFull && {
          isTooLarge: true,
          stillToCome: undefined,
          imageUrlLocal: undefined,
          availableSubtitles: undefined,
        }),
      },
      { isOver: true },
    );
    if (isNewlyFull) partners.tellOfFullDevice();
  }

  function giveRoomBack(id: string): Promise<void> {
    const work = companions.leave(id).then(() => removeFiles(id, undefined, []));
    // Until then neither picture nor subtitles may begin anew. Whoever removes the talk now waits for this run, so only
    // the work itself is waited for here.
    void sayFarewell(id, work);
    return work;
  }

  async function isOffline(): Promise<boolean> {
    if (connectivity.current().isConnected !== false) await pause(NOTICE_MS, partners);
    return (await connectivity.refresh().catch(connectivity.current)).isConnected === false;
  }

  /** The talk waits in the queue for a connection that it may use, and goes on then where it was. */
  function postpone(run: Run): void {
    present = undefined;
    sayFarewell(run.id, Promise.all([run.ended, stopTransfers(run)]));
    change(run.id, { state: 'PENDING' }, { isOver: true });
  }

  function sayFarewell(id: string, work: Promise<unknown>): Promise<void> {
    const farewell: Promise<void> = Promise.all([farewells.get(id), work])
      .then(() => {})
      .finally(() => {
        if (farewells.get(id) === farewell) farewells.delete(id);
      });
    farewells.set(id, farewell);
    return farewell;
  }

  /** In an order that leaves the talk whole or gone when the app ends in between. */
  async function remove(id: string): Promise<void> {
    // Of a run that waits for the network something may still be written.
    const earlierRuns = farewells.get(id);
    // The look through the folders would bring back what goes in its middle.
    if (!store().isInitialized) await initialize();
    const run = present?.id === id ? present : undefined;
    if (run) {
      present = undefined;
      setState({ currentDownloadId: null, isDownloading: false });
      void stopTransfers(run);
    }
    const item = store().downloads[id];
    const companionsLeft = companions.leave(id);
    await factsWritten;
    await removeMetadata(id);
    store().removeFromQueue(id);
    await saveRecords();
    await Promise.all([earlierRuns, run?.ended, companionsLeft]);
    await removeFiles(id, item, Object.values(store().downloads));
    // On a full device there is room for them only now. With the old ones the next start would load the talk again.
    await saveRecords();
  }

  const saveRecords = () =>
    withTimeout(
      persist.saved().catch(() => {}),
      SAVE_LIMIT_MS,
    );

  const isSeen = () => appState.current() === 'active';
  const goOn = () => processQueue({ ...conditions.current(), getVideoRecord: partners.getVideoRecord });
  const look = async () => {
    if (isSeen()) await goOn();
  };

  function followConnection(): void {
    const item = present && store().downloads[present.id];
    if (present && item && !mayUseConnection(item, conditions.current())) postpone(present);
    else if (isSeen() || isUnderWay) void goOn();
    companions.fetchAgain();
  }

  function followStore({ downloads, isInitialized, isDownloading }: DownloadState, before: DownloadState): void {
    const isNew =
      downloads !== before.downloads ||
      isInitialized !== before.isInitialized ||
      isDownloading !== before.isDownloading;
    if (!isNew || !isSeen() || !isInitialized || isDownloading) return;
    if (Object.values(downloads).some(({ state }) => state === 'PENDING')) void look();
  }

  /** Talks that came before their records were kept. */
  async function keepTalks(): Promise<void> {
    const whole = Object.values(store().downloads).filter(({ state }) => state === 'DONE');
    for (const { id } of whole) {
      if (id in store().downloads) await partners.keepTalk(id).catch(() => {});
    }
  }

  return {
    initialize,
    processQueue,
    startDownload,
    look,
    cancelDownload: (id) => sayFarewell(String(id), remove(String(id))),
    start() {
      const stops = [
        subscribe(followStore),
        conditions.subscribe(followConnection),
        appState.subscribe((state) => {
          if (state !== 'active') return;
          void look();
          companions.fetchAgain();
        }),
      ];
      void initialize().then(() => {
        void look();
        companions.fetchAgain();
        return keepTalks();
      });
      return () => stops.forEach((stop) => void stop());
    },
  };
}
