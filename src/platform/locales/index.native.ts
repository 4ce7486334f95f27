import { getLocales } from 'expo-localization';
import { describeLocale } from './describeLocale';
import type { Locales } from './types';

export const locales: Locales = {
  all: () => getLocales().map(({ languageTag }) => describeLocale(languageTag)),
};
