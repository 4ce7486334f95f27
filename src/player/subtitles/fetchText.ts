import { http } from '@/platform/http';
import type { HttpRequest } from '@/platform/http/types';

const BUSY: readonly number[] = [408, 429];

export const httpError = (status: number): Error & { readonly status: number } =>
  Object.assign(new Error(`HTTP ${status}`), { status });

/** Whether there is no such file, which is an answer; a busy or failing service gives none. */
export function isMissingFile(failure: unknown): boolean {
  const status = failure instanceof Error && 'status' in failure ? failure.status : undefined;
  return typeof status === 'number' && status >= 400 && status <= 499 && !BUSY.includes(status);
}

/** The file at an address. Rejects where there is none, and tells the status if there was an answer. */
export async function fetchText(request: Pick<HttpRequest, 'url' | 'signal' | 'timeoutMs'>): Promise<string> {
  const answer = await http.request(request);
  if (!answer.ok) throw new Error(answer.message);
  if (answer.status < 200 || answer.status > 299) throw httpError(answer.status);
  // A hotel's network answers everything with its own page.
  if (/^\s*</.test(answer.text)) throw new Error('A web page came in place of the file');
  return answer.text;
}

/** The same, with null for a file that isn't there. */
export async function fetchTextOrNone(request: Parameters<typeof fetchText>[0]): Promise<string | null> {
  try {
    return await fetchText(request);
  } catch (failure) {
    if (isMissingFile(failure)) return null;
    throw failure;
  }
}
