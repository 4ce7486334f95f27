// not built yet: measures the way to a usable home; until then every report is taken and nothing is measured.

export const homeEntryTiming = {
  startColdAtCurrentJsClock: (): number => performance.now(),
  onBackground(): void {},
  onForeground(_isHomeRoute: boolean): void {},
  setAppActive(_isActive: boolean): void {},
  setHomeFocused(_isFocused: boolean): void {},
  setHomeContentReady(_isReady: boolean): void {},
  setGlobalOverlayVisible(_isVisible: boolean): void {},
  setSplashVisible(_isVisible: boolean): void {},
  setAvailabilityErrorVisible(_isVisible: boolean): void {},
  annotateVisibleHomeCache(_appliedAt?: number): void {},
  cancelColdForHumanRoute(): void {},
};
