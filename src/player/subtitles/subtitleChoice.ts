import { getLiveStoreDatabase } from '@/data/database/front';
import { findLanguagesByCodes } from '@/data/queries/languages';
import { NO_SUBTITLES, SUBTITLES_OFF, type SubtitleEntry } from './subtitleEntry';

/** Streams, files and the catalogue spell the Chinese scripts in two ways. */
const ALIASES: Readonly<Record<string, string>> = {
  'zh-cn': 'zh-hans',
  'zh-hans': 'zh-cn',
  'zh-tw': 'zh-hant',
  'zh-hant': 'zh-tw',
};

/** Every comparison of subtitle codes goes through this; the empty text means "no code". */
export function normalizeSubtitleCode(code: unknown): string {
  return String(code ?? '')
    .trim()
    .toLowerCase()
    .replaceAll('_', '-');
}

/** Normalised code to the code as it came; of two that mean the same, the later. */
export function getAvailableNormalizedMap(codes: readonly string[]): ReadonlyMap<string, string> {
  return new Map(
    codes.map((code) => [normalizeSubtitleCode(code), code] as const).filter(([normalized]) => normalized),
  );
}

export function resolveAvailableSubtitleCode(
  available: ReadonlyMap<string, string>,
  code: string | null | undefined,
): string | undefined {
  const normalized = normalizeSubtitleCode(code);
  return available.get(normalized) ?? available.get(ALIASES[normalized] ?? '');
}

export interface SubtitleWishes {
  readonly availableCodes: readonly string[];
  readonly selectedSubtitle?: string | null;
  /** The user's setting: a code, "off", or nothing. */
  readonly preferredSubtitleLanguage?: string | null;
  readonly defaultOffWhenPreferredUnavailable?: boolean;
}

/** The subtitles a talk begins with: an available code, or "off". */
export function getInitialSubtitleCode(wishes: SubtitleWishes): string {
  const { availableCodes, selectedSubtitle, preferredSubtitleLanguage: preferred } = wishes;
  const available = getAvailableNormalizedMap(availableCodes);
  const isSelectedOff = normalizeSubtitleCode(selectedSubtitle) === SUBTITLES_OFF;
  const selected = isSelectedOff ? undefined : resolveAvailableSubtitleCode(available, selectedSubtitle);
  if (selected) return selected;
  if (normalizeSubtitleCode(preferred) === SUBTITLES_OFF) return SUBTITLES_OFF;
  const wanted = resolveAvailableSubtitleCode(available, preferred);
  if (wanted) return wanted;
  if (wishes.defaultOffWhenPreferredUnavailable) return SUBTITLES_OFF;
  return available.get('en') ?? availableCodes[0] ?? SUBTITLES_OFF;
}

export interface SubtitleOffer {
  readonly availableSubtitles: readonly SubtitleEntry[];
  readonly selectedCode: string;
}

/** The subtitles of a talk as the sheet lists them, and the ones to begin with. */
export async function resolveAvailableSubtitlesWithLabels(offer: {
  readonly mediaAvailableSubtitles: readonly unknown[];
  readonly preferredSubtitleLanguage?: string | null;
  readonly selectedSubtitle?: string | null;
  readonly isDownloaded?: boolean;
  readonly isOffline?: boolean;
}): Promise<SubtitleOffer> {
  const codes = offer.mediaAvailableSubtitles.filter((code): code is string => typeof code === 'string' && code !== '');
  const available = getAvailableNormalizedMap(codes);
  if (available.size === 0) return { availableSubtitles: NO_SUBTITLES, selectedCode: SUBTITLES_OFF };
  const availableCodes = [...available.values()];
  const database = await getLiveStoreDatabase();
  const languages = database ? await findLanguagesByCodes(database, availableCodes) : [];
  const entries = languages
    .filter(({ code }) => available.has(normalizeSubtitleCode(code)))
    .map(({ code, label }) => ({ code, label }))
    .sort((a, b) => a.label.localeCompare(b.label, undefined, { sensitivity: 'base' }));
  return {
    availableSubtitles: [...NO_SUBTITLES, ...entries],
    selectedCode: getInitialSubtitleCode({
      ...offer,
      availableCodes,
      defaultOffWhenPreferredUnavailable: Boolean(offer.isDownloaded && offer.isOffline),
    }),
  };
}
