import { appVersionHeaders } from '@/core/version';
import { DATA_SYNC } from '../services/endpoints';
import { type ApiResponse, createRestClient, httpMonitors } from '../services/http';
import type { SyncPayload } from './changeSet';
import { parseInSlices } from './parseInSlices';

const client = createRestClient({
  baseUrl: __STAGING__ ? DATA_SYNC.domainStaging : DATA_SYNC.domainProduction,
  headers: { 'Cache-Control': 'no-cache', ...appVersionHeaders },
  silenceMs: 10_000, // the whole catalogue may take minutes on a slow line
});
httpMonitors(client);

/** The catalogue with all its links takes some 30 MB. */
const get = (path: string): Promise<ApiResponse<SyncPayload>> => client.request({ path, readBody: parseInSlices });

const fill = (path: string, id: number) => path.replace('{id}', String(id));
const inLanguage = (path: string, language: string) => path.replace('{language}', () => encodeURIComponent(language));

/** The content network's files: everything, what is new since a cursor, and everything as of a cursor. */
export const dataSyncApi = {
  getCurrent: () => get(DATA_SYNC.WATERMELON_CURRENT),
  getDiff: (id: number) => get(fill(DATA_SYNC.WATERMELON_DIFF, id)),
  getBase: (id: number) => get(fill(DATA_SYNC.WATERMELON_BASE, id)),
  getTranslationCurrent: (language: string) => get(inLanguage(DATA_SYNC.WATERMELON_TRANSLATIONS_CURRENT, language)),
  getTranslationDiff: (language: string, id: number) =>
    get(fill(inLanguage(DATA_SYNC.WATERMELON_TRANSLATIONS_DIFF, language), id)),
  getTranslationBase: (language: string, id: number) =>
    get(fill(inLanguage(DATA_SYNC.WATERMELON_TRANSLATIONS_BASE, language), id)),
} as const;
