import { type CSSProperties, useEffect, useRef, useState } from 'react';
import { readyPicture, takePicture } from './fetchedPictures';
import type { Picture as Contract, PictureProps, PreparePicture } from './types';

const FILL: CSSProperties = { position: 'absolute', inset: 0, width: '100%', height: '100%' };

/** What the `<img>` loads; undefined while the picture is on its way. */
function useAddress({ uri, headers, onError }: PictureProps): string | undefined {
  const [fetched, setFetched] = useState<{ readonly uri: string; readonly address: string }>();
  const latest = useRef({ headers, onError });
  latest.current = { headers, onError };
  const needsHeaders = headers !== undefined && uri !== undefined && /^https?:/.test(uri);

  useEffect(() => {
    if (!needsHeaders) return;
    let isWanted = true;
    const { address: fetching, release } = takePicture(uri, latest.current.headers ?? {});
    fetching.then(
      (address) => isWanted && setFetched({ uri, address }),
      (failure: Error) => isWanted && latest.current.onError?.(failure.message),
    );
    return () => {
      isWanted = false;
      release();
    };
  }, [needsHeaders, uri]);

  if (needsHeaders) return fetched?.uri === uri ? fetched.address : readyPicture(uri);
  return uri || undefined;
}

export const preparePicture: PreparePicture = (uri, headers) => {
  const { address, release } = takePicture(uri, headers);
  address
    .then((ready) => {
      const image = new Image();
      image.src = ready;
      return image.decode();
    })
    .catch(() => {}) // who shows it will be told
    .finally(release);
};

export const Picture: Contract = (props) => {
  const { fit = 'cover', priority = 'normal', fadeMs = 0, accessibilityLabel = '', onLoad, onError } = props;
  const address = useAddress(props);
  return (
    address && (
      <img
        // Without a name a picture is decoration, and a browser wants to be told so.
        alt={accessibilityLabel}
        draggable={false}
        fetchPriority={priority === 'normal' ? 'auto' : priority}
        src={address}
        style={{ ...FILL, objectFit: fit, ...(fadeMs > 0 && { opacity: 0, transition: `opacity ${fadeMs}ms` }) }}
        onLoad={({ currentTarget }) => {
          // Not through a state: while the app is busy, a drawing can be seconds away.
          currentTarget.style.opacity = '1';
          onLoad?.({ width: currentTarget.naturalWidth, height: currentTarget.naturalHeight });
        }}
        onError={() => onError?.(`The picture could not be loaded: ${props.uri ?? address}`)}
      />
    )
  );
};
