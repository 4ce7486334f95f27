import { create } from 'zustand';

/** Fractions from 0 to 1 by id. */
export type ProgressById = Readonly<Record<string, number>>;

export interface PodcastInfo {
  readonly progress: ProgressById;
  /** Episodes that were opened, latest first, each once. */
  readonly history: readonly { readonly id: string; readonly timestamp: number }[];
  /** Progress made on this device that the service has not heard of yet. */
  readonly activity: ProgressById;
}

export interface PodcastInfoState extends PodcastInfo {
  /** A 0 never lowers what is stored; a negative value removes the episode. */
  progressSet(id: string, value: number | undefined): void;
  /** The same without telling the service. */
  progressSetSilent(id: string, value: number | undefined): void;
  historySet(id: string): void;
  historySetSilent(id: string): void;
  /** Drops what an upload has delivered and nobody has changed since; everything when it is not told what. */
  clearPendingActivity(sent?: ProgressById): void;
  reset(): void;
}

export interface VideosProgressState {
  /** By talk key, see `talkKey`. */
  readonly progress: ProgressById;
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

const NO_PODCASTS: PodcastInfo = { progress: {}, history: [], activity: {} };

function without<T>(record: Readonly<Record<string, T>>, id: string): Readonly<Record<string, T>> {
  const { [id]: _, ...rest } = record;
  return rest;
}

export const usePodcastInfoStore = create<PodcastInfoState>()((set, get) => {
  const change = (id: string, value: number | undefined, isTold: boolean) => {
    const { progress, activity } = get();
    const fraction = Math.min(value || 0, 1) || progress[id] || 0;
    if (fraction < 0) {
      set({ progress: without(progress, id), ...(isTold && { activity: without(activity, id) }) });
    } else {
      set({ progress: { ...progress, [id]: fraction }, ...(isTold && { activity: { ...activity, [id]: fraction } }) });
    }
  };
  const open = (id: string) =>
    set({ history: [{ id, timestamp: Date.now() }, ...get().history.filter((entry) => entry.id !== id)] });
  return {
    ...NO_PODCASTS,
    progressSet: (id, value) => change(id, value, true),
    progressSetSilent: (id, value) => change(id, value, false),
    historySet: open,
    historySetSilent: open,
    clearPendingActivity: (sent) =>
      set({
        activity: sent
          ? Object.fromEntries(Object.entries(get().activity).filter(([id, value]) => sent[id] !== value))
          : {},
      }),
    reset: () => set({ ...NO_PODCASTS }),
  };
});

export const useVideosProgressStore = create<VideosProgressState>()((set, get) => ({
  progress: {},
  videoProgressSet(id, value) {
    const key = talkKey(id);
    const { progress } = get();
    set({ progress: value === 0 ? without(progress, key) : { ...progress, [key]: value } });
  },
  reset: () => set({ progress: {} }),
}));
