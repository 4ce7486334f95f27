// Pictures beside the page: each request would hold it up for a moment, and a list that scrolls fast makes dozens.
import { isTextType } from '../transfers/textType';

export type Question = { readonly id: number } & (
  | { readonly uri: string; readonly headers: Readonly<Record<string, string>> }
  | { readonly isDropped: true }
);

export type Answer = { readonly id: number } & (
  | { readonly address: string; readonly message?: undefined }
  | { readonly message: string }
);

interface Fetched {
  readonly stop: AbortController;
  address?: string;
}

const pictures = new Map<number, Fetched>();

async function fetchPicture(uri: string, headers: Readonly<Record<string, string>>, signal: AbortSignal) {
  const answer = await fetch(uri, { headers, signal }).catch(() => {
    throw new Error(
      navigator.onLine ? 'Could not connect to the server.' : 'The Internet connection appears to be offline.',
    );
  });
  if (!answer.ok) throw new Error(`The server answered ${answer.status} for a picture`);
  const type = answer.headers.get('content-type') ?? '';
  // The page on which a Wi-Fi asks for a sign-in, say: it would be kept as the picture until the next start.
  if (isTextType(type)) throw new Error(`The server answered with ${type} for a picture`);
  return answer.blob();
}

self.onmessage = async ({ data }: MessageEvent<Question>) => {
  const { id } = data;
  const tell = (answer: Answer) => self.postMessage(answer);
  if ('isDropped' in data) {
    const { stop, address } = pictures.get(id) ?? {};
    pictures.delete(id);
    if (address) URL.revokeObjectURL(address);
    else stop?.abort();
    return;
  }
  const picture: Fetched = { stop: new AbortController() };
  pictures.set(id, picture);
  try {
    const blob = await fetchPicture(data.uri, data.headers, picture.stop.signal);
    picture.stop.signal.throwIfAborted();
    picture.address = URL.createObjectURL(blob);
    tell({ id, address: picture.address });
  } catch (error) {
    pictures.delete(id);
    tell({ id, message: (error as Error).message });
  }
};
