import { http } from '@/platform/http';
import type { HttpRequest } from '@/platform/http/types';

export const httpError = (status: number): Error & { readonly status: number } =>
  Object.assign(new Error(`HTTP ${status}`), { status });

/** The file at an address. Rejects where there is none, and tells the status if there was an answer. */
export async function fetchText(request: Pick<HttpRequest, 'url' | 'signal' | 'timeoutMs'>): Promise<string> {
  const answer = await http.request(request);
  if (!answer.ok) throw new Error(answer.message);
  if (answer.status < 200 || answer.status > 299) throw httpError(answer.status);
  return answer.text;
}
