import { type DubbedStreams, normalizeDubbedLanguageCode } from './languages';

/** What the talks service tells of a talk's media, as far as dubbed audio reads it. Outside data: nothing is certain. */
export interface VocariPlayerData {
  readonly nativeLanguage?: string | null;
  readonly dubbedVideoStreams?: Readonly<Record<string, unknown>> | null;
  readonly resources?: {
    /** `stream` is one address, or in old records a map from language code to address. */
    readonly hls?: { readonly stream?: unknown; readonly metadata?: unknown } | null;
  } | null;
  readonly mediaProjectVersionIdentifier?: string | null;
}

const isMap = (value: unknown): value is Readonly<Record<string, unknown>> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
const isSecureAddress = (value: unknown): value is string => typeof value === 'string' && value.startsWith('https://');

/** The dubbed streams of a talk by language, its own voice among them; null for a talk without dubs. */
export function sanitizeVocariPlayerData(playerData: VocariPlayerData | null | undefined): DubbedStreams | null {
  if (!playerData) return null;
  const streams: DubbedStreams = {};
  const keep = (code: string | null | undefined, address: unknown) => {
    if (isSecureAddress(address)) streams[normalizeDubbedLanguageCode(code)] = address;
  };
  const { dubbedVideoStreams } = playerData;
  const ownStream = playerData.resources?.hls?.stream;
  if (isMap(dubbedVideoStreams)) {
    for (const [code, address] of Object.entries(dubbedVideoStreams)) keep(code, address);
    keep(playerData.nativeLanguage ?? 'en', ownStream);
  } else if (isMap(ownStream)) {
    for (const [code, address] of Object.entries(ownStream)) keep(code, address);
  }
  return Object.keys(streams).length > 0 ? streams : null;
}

/** Where the talk's subtitles are listed. */
export function extractSubtitlesMetadataUrl(playerData: VocariPlayerData | null | undefined): string | null {
  const address = playerData?.resources?.hls?.metadata;
  return isSecureAddress(address) ? address : null;
}

/** The same from a stream's address: the list of subtitles lies beside the playlist. */
export function deriveSubtitlesMetadataUrl(streamUrl: string | null | undefined): string | null {
  return streamUrl?.includes('/manifest.m3u8') ? streamUrl.replace('/manifest.m3u8', '/metadata.json') : null;
}
