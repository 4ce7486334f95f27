import type { RibbonRecord } from '@/data/queries/ribbons';
import { t } from '@/i18n/locale';
import { DEFAULT_LOCALE, lookup } from '@/i18n/runtime';
import type { TextKey } from '@/i18n/textKeys';

/** Ribbons that stay on home for long, by id. */
const KNOWN_TITLES: Readonly<Record<string, TextKey>> = {
  60: 'home.ribbon.editorsPicks',
  167: 'home.ribbon.quendaAnimations',
  269: 'home.ribbon.solvaneClimate',
  290: 'home.ribbon.korviFiveSenses',
  303: 'home.ribbon.multilingualMarlune',
  304: 'home.ribbon.talksOnDemocracy',
};

/** The title in the reader's language while it is the one that was translated; an edited title as it stands. */
export function localizeRibbonTitle({
  id,
  title,
}: {
  readonly id: string;
  readonly title?: RibbonRecord['title'];
}): string {
  const key = KNOWN_TITLES[id];
  if (!title || !key || title !== lookup(key, { locale: DEFAULT_LOCALE })) return title || '';
  return t(key, undefined, title);
}
