// not built yet: prepares what home shows; until then nothing is prepared.

export interface HomePreparationState {
  readonly syncLoading: boolean;
  readonly visible: boolean;
  readonly homeLoaderVisibility: { readonly pullAtom: boolean; readonly dueLoader: boolean };
}

const resting: HomePreparationState = {
  syncLoading: false,
  visible: false,
  homeLoaderVisibility: { pullAtom: false, dueLoader: false },
};

export const getHomePreparationState = (): HomePreparationState => resting;
export const subscribeHomePreparation =
  (_listener: () => void): (() => void) =>
  () => {};
