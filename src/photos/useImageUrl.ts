import { useEffect, useState } from 'react';
import { listenTo } from '../core/platform/listenTo.ts';
import { useOfflineLayer } from '../offline/hooks/useOfflineLayer.ts';

interface LoadedImage {
  readonly url?: string;
  readonly error?: unknown;
}

/**
 * Returns an object URL for the image that `load` returns. The URL is revoked when the component unmounts or the
 * vault is locked. `load` must be memoized, since a new function loads the image again.
 */
export function useImageUrl(load: (() => Promise<Blob>) | undefined): LoadedImage {
  const { events } = useOfflineLayer();
  const [image, setImage] = useState<LoadedImage>({});

  useEffect(() => {
    if (!load) return;
    let isWanted = true;
    let url: string | undefined;

    function release() {
      isWanted = false;
      if (url !== undefined) URL.revokeObjectURL(url);
      setImage({});
    }

    load().then(
      (blob) => {
        if (!isWanted) return;
        url = URL.createObjectURL(blob);
        setImage({ url });
      },
      (error: unknown) => isWanted && setImage({ error }),
    );
    const stopListening = listenTo(events, ['nrv:offline-lock'], release);
    return () => {
      stopListening();
      release();
    };
  }, [load, events]);

  return image;
}
