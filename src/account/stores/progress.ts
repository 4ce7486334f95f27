import { create } from 'zustand';
import { followUser, type Owned } from './followUser';
import { carryOverInto, readThroughStorage } from './legacy';
import { persist } from './persist';
import { isRecord } from './recordStorage';

/** Fractions from 0 to 1 by id. */
export type ProgressById = Readonly<Record<string, number>>;

export interface PodcastInfo {
  readonly progress: ProgressById;
  /** Episodes that were opened, latest first, each once. */
  readonly history: readonly { readonly id: string; readonly timestamp: number }[];
  /** Progress made on this device that the service has not heard of yet. */
  readonly activity: ProgressById;
  /** Episodes that the user took off the list, with the progress that the service may still tell of. */
  readonly dropped: ProgressById;
}

export interface PodcastInfoState extends PodcastInfo, Owned {
  readonly left: Readonly<Record<string, unknown>>;
  /** A 0 never lowers what is stored; a negative value removes the episode. */
  progressSet(id: string, value: number | undefined): void;
  /** The same without telling the service. */
  progressSetSilent(id: string, value: number | undefined): void;
  historySet(id: string): void;
  historySetSilent(id: string): void;
  /**
   * Takes over episodes that were heard elsewhere, the latest last. The same as both silent actions for each of them, but in
   * one change: an account may have thousands.
   */
  receiveHeard(heard: ReadonlyMap<string, number>): void;
  /** Drops what an upload has delivered and nobody has changed since; everything when it is not told what. */
  clearPendingActivity(sent?: ProgressById): void;
  /** A guest signs in. */
  joinAccount(): void;
  reset(): void;
}

export interface VideosProgressState extends Owned {
  /** By talk key, see `talkKey`. */
  readonly progress: ProgressById;
  readonly left: Readonly<Record<string, unknown>>;
  /** 0 removes the talk. */
  videoProgressSet(id: string | number, value: number): void;
  reset(): void;
}

/** One spelling for each talk: "0042" and 42 are the same talk. */
export function talkKey(id: string | number): string {
  const [, sign = '', digits] = /^\s*([+-]?)0*(\d+)/.exec(String(id)) ?? [];
  if (digits === undefined) return String(id);
  return sign === '-' && digits !== '0' ? `-${digits}` : digits;
}

const NO_PODCASTS: PodcastInfo = { progress: {}, history: [], activity: {}, dropped: {} };
/** What a guest did goes to no service, and the account may bring back what they had taken off. */
const JOINING_PODCASTS = { activity: {}, dropped: {} } as const;

const clamp = (value: number): number => Math.min(Math.max(value || 0, 0), 1);

function without<T>(record: Readonly<Record<string, T>>, id: string): Readonly<Record<string, T>> {
  const { [id]: _, ...rest } = record;
  return rest;
}

const podcastInfoStore = create<PodcastInfoState>()((set, get) => {
  const change = (id: string, value: number | undefined, isTold: boolean) => {
    const { progress, activity, dropped } = get();
    const fraction = Math.min(value || 0, 1) || progress[id] || 0;
    if (fraction < 0) {
      set({
        progress: without(progress, id),
        ...(isTold && { activity: without(activity, id), dropped: { ...dropped, [id]: progress[id] ?? 0 } }),
      });
    } else {
      set({
        progress: { ...progress, [id]: fraction },
        ...(isTold && { activity: { ...activity, [id]: fraction } }),
        dropped: without(dropped, id),
      });
    }
  };
  const open = (id: string) =>
    set({ history: [{ id, timestamp: Date.now() }, ...get().history.filter((entry) => entry.id !== id)] });
  return {
    ...NO_PODCASTS,
    owner: null,
    left: {},
    progressSet: (id, value) => change(id, value, true),
    progressSetSilent: (id, value) => change(id, value, false),
    historySet: open,
    historySetSilent: open,
    receiveHeard(heard) {
      if (heard.size === 0) return;
      const { progress, history, dropped } = get();
      const timestamp = Date.now();
      const positions = [...heard].map(([id, value]) => [id, clamp(value) || progress[id] || 0]);
      const opened = [...heard.keys()].reverse().map((id) => ({ id, timestamp }));
      set({
        progress: { ...progress, ...Object.fromEntries(positions) },
        history: [...opened, ...history.filter(({ id }) => !heard.has(id))],
        dropped: Object.fromEntries(Object.entries(dropped).filter(([id]) => !heard.has(id))),
      });
    },
    clearPendingActivity: (sent) =>
      set({
        activity: sent
          ? Object.fromEntries(Object.entries(get().activity).filter(([id, value]) => sent[id] !== value))
          : {},
      }),
    joinAccount: () => set({ ...JOINING_PODCASTS }),
    reset: () => set({ ...NO_PODCASTS }),
  };
});

const videosProgressStore = create<VideosProgressState>()((set, get) => ({
  progress: {},
  owner: null,
  left: {},
  videoProgressSet(id, value) {
    const key = talkKey(id);
    const { progress } = get();
    set({ progress: value === 0 ? without(progress, key) : { ...progress, [key]: value } });
  },
  reset: () => set({ progress: {} }),
}));

const PODCAST_STORAGE_KEY = 'podcast-info-storage';
const PODCAST_SLICE = 'podcastInfo';
const VIDEOS_STORAGE_KEY = 'videos-progress-storage';
const VIDEOS_SLICE = 'videosProgress';

type Slice = Readonly<Record<string, unknown>>;

function fromLegacyPodcastInfo({ progress, history, activity }: Slice): PodcastInfo {
  return {
    ...NO_PODCASTS,
    progress: isRecord(progress) ? (progress as ProgressById) : {},
    history: Array.isArray(history) ? history : [],
    activity: isRecord(activity) ? (activity as ProgressById) : {},
  };
}

function fromLegacyVideosProgress(slice: Slice): { readonly progress: ProgressById } {
  const played = Object.entries(slice).filter(
    (entry): entry is [string, number] => typeof entry[1] === 'number' && entry[1] !== 0,
  );
  return { progress: Object.fromEntries(played.map(([id, fraction]) => [talkKey(id), fraction])) };
}

const joinLeft = (saved: Partial<Owned>, early: Partial<Owned>) => ({ left: { ...saved.left, ...early.left } });

/** Positions made before the saved ones had arrived hold for their own talks and episodes alone. */
const joinPodcasts = (saved: Partial<PodcastInfoState>, early: Partial<PodcastInfoState>) => ({
  ...joinLeft(saved, early),
  progress: { ...saved.progress, ...early.progress },
  history: [
    ...(early.history ?? []),
    // A list of the earlier release may hold null, with which the store would never load.
    ...(saved.history ?? []).filter((entry) => entry && !early.history?.some(({ id }) => id === entry.id)),
  ],
  activity: { ...saved.activity, ...early.activity },
  dropped: { ...saved.dropped, ...early.dropped },
});

const joinVideos = (saved: Partial<VideosProgressState>, early: Partial<VideosProgressState>) => ({
  progress: { ...saved.progress, ...early.progress },
  ...joinLeft(saved, early),
});

/** Where a talk or an episode was played since, the further place holds. */
function furthest(left: ProgressById = {}, present: ProgressById = {}): ProgressById {
  const further = Object.entries(present).map(([id, fraction]) => [id, Math.max(fraction, left[id] ?? 0)]);
  return { ...left, ...Object.fromEntries(further) };
}

const podcastRecords = followUser<PodcastInfoState>(
  readThroughStorage(PODCAST_STORAGE_KEY, PODCAST_SLICE, (slice) => ({ ...fromLegacyPodcastInfo(slice) })),
  {
    nothing: NO_PODCASTS,
    joining: JOINING_PODCASTS,
    returning: (left, present) => ({
      ...joinPodcasts(left, present),
      progress: furthest(left.progress, present.progress),
    }),
  },
  joinPodcasts,
);
export const usePodcastInfoStore = persist(podcastInfoStore, { storage: podcastRecords.storage, merge: joinPodcasts });
podcastRecords.follow(usePodcastInfoStore);

const videosRecords = followUser<VideosProgressState>(
  readThroughStorage(VIDEOS_STORAGE_KEY, VIDEOS_SLICE, fromLegacyVideosProgress),
  {
    nothing: { progress: {} },
    returning: (left, present) => ({ progress: furthest(left.progress, present.progress) }),
  },
  joinVideos,
);
export const useVideosProgressStore = persist(videosProgressStore, {
  storage: videosRecords.storage,
  merge: joinVideos,
});
videosRecords.follow(useVideosProgressStore);

/** Take the earlier release's positions over, where that hasn't happened yet. */
export function carryOverLegacyPodcastInfo(): Promise<void> {
  return carryOverInto(usePodcastInfoStore, PODCAST_SLICE, PODCAST_STORAGE_KEY, fromLegacyPodcastInfo);
}

export function carryOverLegacyVideosProgress(): Promise<void> {
  return carryOverInto(useVideosProgressStore, VIDEOS_SLICE, VIDEOS_STORAGE_KEY, fromLegacyVideosProgress);
}
