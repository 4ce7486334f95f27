import { useQuery } from '@tanstack/react-query';
import { type ServiceQueryResult, useServiceQuery } from '@/data/queries/useServiceQuery';
import { readDownloadedText } from '@/downloads/readDownloadedText';
import { isLocalSource } from '../withinReach';
import { fetchTextOrNone } from './fetchText';

const TIMEOUT_MS = 20_000;
/** A file never changes: it is read once a run. */
const FOR_THE_RUN = { staleTime: Number.POSITIVE_INFINITY, gcTime: Number.POSITIVE_INFINITY };

/** The text of a WebVTT file, beside a stream or on the device. Null where there is none. */
export function useSubtitleFile(uri: string | null | undefined): ServiceQueryResult<string | null> {
  const address = uri ?? '';
  const isLocal = isLocalSource(address);
  const sent = useServiceQuery(
    ['service', 'subtitles', address],
    (signal) => fetchTextOrNone({ url: address, signal, timeoutMs: TIMEOUT_MS }),
    { ...FOR_THE_RUN, enabled: address !== '' && !isLocal },
  );
  // What asks a service rests without a network.
  const kept = useQuery({
    queryKey: ['downloadedSubtitles', address],
    queryFn: () => readDownloadedText(address).catch(() => null),
    networkMode: 'always',
    enabled: address !== '' && isLocal,
  });
  return isLocal ? { data: kept.data, isFailed: false } : sent;
}
