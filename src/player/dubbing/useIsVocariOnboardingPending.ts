// not built yet: there is no tooltip about dubbed audio, so none is to come.
/** The tooltip that presents dubbed audio has yet to be seen. */
export const useIsVocariOnboardingPending = (): boolean => false;
