import { useEffect, useMemo, useState } from 'react';
import { type PhotoExif, readPhotoExif } from '../core/contracts/photoExif.ts';
import type { PhotoPolicy } from '../core/contracts/photos.ts';
import type { PhotoSelection } from './photoRequest.ts';
import { readBlobBytes } from './readBlobBytes.ts';
import { runImageJob } from './runImageJob.ts';
import { useImageUrl } from './useImageUrl.ts';

const NOTHING_KNOWN: PhotoExif = { capturedAt: null, gps: null };

/**
 * Returns a reduced copy of the picked image, and the EXIF data of a picture from the gallery. Ignores errors,
 * since saving the photo reports them.
 */
export function usePictureLook(selection: PhotoSelection | undefined, policy: PhotoPolicy) {
  const { inputMaxBytes, inputMaxPixels, maxBytes } = policy;
  const makePreview = useMemo(
    () =>
      selection &&
      (() => runImageJob('makePreview', { file: selection.file, policy: { inputMaxBytes, inputMaxPixels } })),
    [selection, inputMaxBytes, inputMaxPixels],
  );
  return { url: useImageUrl(makePreview).url, exif: useGalleryExif(selection, maxBytes) };
}

function useGalleryExif(selection: PhotoSelection | undefined, maxBytes: number): PhotoExif {
  const [known, setKnown] = useState<{ readonly of: PhotoSelection; readonly exif: PhotoExif }>();

  useEffect(() => {
    if (selection?.source !== 'GALLERY' || selection.file.size > maxBytes) return;
    let isWanted = true;
    readBlobBytes(selection.file).then(
      (bytes) => isWanted && setKnown({ of: selection, exif: readPhotoExif(bytes) }),
      () => {},
    );
    return () => {
      isWanted = false;
    };
  }, [selection, maxBytes]);

  return known?.of === selection ? (known?.exif ?? NOTHING_KNOWN) : NOTHING_KNOWN;
}
