/** An `<img>` cannot send headers: pictures that need some are fetched, and kept here for as long as they are useful. */
import type { Answer, Question } from './pictureWorker';

interface Fetched {
  readonly id: number;
  readonly address: Promise<string>;
  /** Known once the picture is there, so that it can be shown again without a moment's wait. */
  ready?: string;
  users: number;
}

/** Pictures kept although nobody shows them: a few screens full, for the way back. */
const KEPT = 150;
const pictures = new Map<string, Fetched>();

const waiting = new Map<number, (answer: Answer) => void>();
let worker: Worker | undefined;
let lastId = 0;

function startWorker(): Worker {
  const started = new Worker(new URL('./pictureWorker', window.location.href));
  started.onmessage = ({ data }: MessageEvent<Answer>) => {
    waiting.get(data.id)?.(data);
    waiting.delete(data.id);
  };
  started.onerror = ({ message }) => {
    worker = undefined;
    for (const [id, settle] of waiting) settle({ id, message: `The picture worker died: ${message}` });
    waiting.clear();
  };
  return started;
}

// Starts with the app, so that the first picture doesn't wait for it.
worker = startWorker();

function ask(question: Question): void {
  worker ??= startWorker();
  worker.postMessage(question);
}

function fetchPicture(uri: string, headers: Readonly<Record<string, string>>): Fetched {
  const id = ++lastId;
  const address = new Promise<string>((resolve, reject) => {
    waiting.set(id, (answer) => {
      if (answer.message === undefined) resolve(answer.address);
      else reject(new Error(answer.message));
    });
    ask({ id, uri, headers });
  });
  return { id, address, users: 0 };
}

function forget(uri: string, { id }: Fetched): void {
  pictures.delete(uri);
  ask({ id, isDropped: true });
}

function dropOldest(): void {
  let unused = 0;
  for (const { users } of pictures.values()) if (users === 0) unused += 1;
  for (const [uri, picture] of pictures) {
    if (unused <= KEPT) return;
    if (picture.users > 0) continue;
    forget(uri, picture);
    unused -= 1;
  }
}

export const readyPicture = (uri: string): string | undefined => pictures.get(uri)?.ready;

interface TakenPicture {
  /** Local, and good until the release. */
  readonly address: Promise<string>;
  release(): void;
}

export function takePicture(uri: string, headers: Readonly<Record<string, string>>): TakenPicture {
  let picture = pictures.get(uri);
  if (!picture) {
    const fetched = fetchPicture(uri, headers);
    fetched.address.then(
      (address) => {
        fetched.ready = address;
      },
      // The next one who wants it tries anew.
      () => pictures.get(uri) === fetched && pictures.delete(uri),
    );
    picture = fetched;
  }
  const taken = picture;
  taken.users += 1;
  // Used last, so forgotten last.
  pictures.delete(uri);
  pictures.set(uri, taken);
  return {
    address: taken.address,
    release() {
      taken.users -= 1;
      const isKept = pictures.get(uri) === taken;
      if (isKept && taken.users === 0 && !taken.ready) forget(uri, taken);
      else dropOldest();
    },
  };
}
