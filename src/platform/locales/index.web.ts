import { page } from '../page';
import { overrideOf } from '../testConsole';
import { describeLocale } from './describeLocale';
import type { Locales } from './types';

/** `?locales=ar-EG,en` in the page's address stands for a device set to these. */
const forced = overrideOf('locales');

export const locales: Locales = {
  all() {
    const tags = forced ? forced.split(',') : (page?.navigator.languages ?? []);
    return (tags.length > 0 ? tags : ['en-US']).map(describeLocale);
  },
};
