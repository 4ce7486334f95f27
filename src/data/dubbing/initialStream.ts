import type { LiveStoreDatabase } from '@/data/database/schema';
import { findVideoVocariData } from '@/data/queries/videos';
import { getCurrentLocale } from '@/i18n/runtime';
import { adoptFirstOpenAppLanguage, readStoredVocariPreference, resolveStoredLanguage } from './preference';

interface Options {
  /** Whether a first dubbed talk may switch dubbed audio on; not for a talk that is only being prepared. */
  readonly adoptFirstOpen?: boolean;
  /** Answers as it would for a press of play, and chooses nothing yet. */
  readonly isTrial?: boolean;
}

/** The stream a talk begins with: a dubbed one where the user wants it, else `fallbackUri`. Never rejects. */
export async function resolveInitialDubbedUri(
  database: LiveStoreDatabase | null | undefined,
  videoId: string | number,
  fallbackUri: string,
  { adoptFirstOpen = true, isTrial = false }: Options = {},
): Promise<string> {
  if (!database) return fallbackUri;
  try {
    const { hasDubbedStreams, dubbedStreams } = await findVideoVocariData(database, videoId);
    if (!hasDubbedStreams || !dubbedStreams) return fallbackUri;
    const offered = Object.keys(dubbedStreams).sort();
    const adopted = adoptFirstOpen ? await adoptFirstOpenAppLanguage(getCurrentLocale(), offered, isTrial) : null;
    if (adopted && dubbedStreams[adopted]) return dubbedStreams[adopted];
    const { enabled, language } = await readStoredVocariPreference();
    const resolved = resolveStoredLanguage(language, offered, getCurrentLocale());
    return (enabled && resolved && resolved !== 'en' && dubbedStreams[resolved]) || fallbackUri;
  } catch {
    return fallbackUri;
  }
}
