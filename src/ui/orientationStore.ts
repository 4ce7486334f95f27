/*
 * Keeps the orientation the device last named and derives a coarse one from it: a name that begins
 * with LANDSCAPE counts as landscape, every other as portrait.
 */
import { create } from 'zustand';

interface OrientationState {
  readonly current: 'PORTRAIT' | 'LANDSCAPE';
  /** As the device last named it, for example "LANDSCAPE-LEFT". */
  readonly specific: string;
  readonly setOrientation: (name: string) => void;
}

export const useOrientationStore = create<OrientationState>()((set) => ({
  current: 'PORTRAIT',
  specific: 'PORTRAIT',
  setOrientation: (specific) => set({ specific, current: specific.startsWith('LANDSCAPE') ? 'LANDSCAPE' : 'PORTRAIT' }),
}));
