import { useEffect, useState } from 'react';
import { listenTo } from '../core/platform/listenTo.ts';
import { useOfflineLayer } from '../offline/hooks/useOfflineLayer.ts';

interface LoadedImage {
  readonly url?: string;
  readonly error?: unknown;
}

/**
 * An address for an image that `load` makes, for as long as the calling element shows it; none once the vault is locked.
 * `load` has to be the same function until another image is meant; without one there is no image.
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
