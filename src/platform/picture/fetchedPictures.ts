/** An `<img>` cannot send headers: pictures that need some are fetched, and kept here for as long as they are useful. */
interface Fetched {
  readonly address: Promise<string>;
  /** Known once the picture is there, so that it can be shown again without a moment's wait. */
  ready?: string;
  users: number;
  readonly abort: AbortController;
}

/** Pictures kept although nobody shows them: a few screens full, for the way back. */
const KEPT = 150;
const pictures = new Map<string, Fetched>();

async function fetchPicture(uri: string, headers: Readonly<Record<string, string>>, signal: AbortSignal) {
  const answer = await fetch(uri, { headers, signal }).catch(() => {
    throw new Error(
      navigator.onLine ? 'Could not connect to the server.' : 'The Internet connection appears to be offline.',
    );
  });
  if (!answer.ok) throw new Error(`The server answered ${answer.status} for a picture`);
  return URL.createObjectURL(await answer.blob());
}

function forget(uri: string, picture: Fetched): void {
  pictures.delete(uri);
  if (picture.ready) URL.revokeObjectURL(picture.ready);
  else picture.abort.abort();
}

function dropOldest(): void {
  let unused = [...pictures].filter(([, picture]) => picture.users === 0).length;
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
    const abort = new AbortController();
    const fetched: Fetched = { address: fetchPicture(uri, headers, abort.signal), users: 0, abort };
    fetched.address.then(
      (address) => {
        fetched.ready = address;
        if (pictures.get(uri) !== fetched) URL.revokeObjectURL(address);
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
