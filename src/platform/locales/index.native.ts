import { getLocales } from 'expo-localization';
import { appState } from '../appState';
import { describeLocale } from './describeLocale';
import type { DeviceLocale, Locales } from './types';

// Every card of a list asks, and the device takes its time to answer. It is set to another language outside of the app.
let known: readonly DeviceLocale[] | undefined;
appState.subscribe(() => {
  known = undefined;
});

export const locales: Locales = {
  all() {
    known ??= getLocales().map(({ languageTag }) => describeLocale(languageTag));
    return known;
  },
};
