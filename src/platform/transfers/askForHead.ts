import { http } from '../http';
import { answerError } from './answerError';
import { isTextType } from './textType';

const ANSWER_LIMIT_MS = 10_000;

export interface Head {
  /** 0 if nobody tells. */
  readonly length: number;
  readonly etag?: string;
}

/** For devices whose own transfers tell nothing of an answer but its bytes. Rejects when a page stands in a film's place. */
export async function askForHead(url: string, signal: AbortSignal): Promise<Head> {
  const answer = await http.request({ url, method: 'HEAD', timeoutMs: ANSWER_LIMIT_MS, signal });
  if (!answer.ok || answer.status < 200 || answer.status >= 300) return { length: 0 };
  const { 'content-type': type, 'content-length': length = '', etag } = answer.headers;
  if (isTextType(type)) throw answerError('otherFile', `Not the file: ${type}`);
  return { length: Number.parseInt(length, 10) || 0, etag };
}
