import { useEffect, useState } from 'react';
import { readPhotoExif } from '../core/contracts/photoExif.ts';
import type { PhotoSelection } from './photoRequest.ts';
import { readBlobBytes } from './readBlobBytes.ts';

/**
 * Returns when a camera photo was taken. Desktop browsers open a file dialog instead of the camera, and the chosen
 * picture may be weeks old, so its own time counts. Undefined until that has been read, and for gallery photos.
 */
export function useCameraTime(
  selection: PhotoSelection | undefined,
  inputMaxBytes: number,
): string | undefined {
  const [known, setKnown] = useState<{ readonly of: PhotoSelection; readonly time: string }>();

  useEffect(() => {
    if (selection?.source !== 'CAMERA' || selection.cameraAt) return;
    let isWanted = true;
    void readOwnTime(selection.file, inputMaxBytes).then(
      (time) => isWanted && setKnown({ of: selection, time }),
    );
    return () => {
      isWanted = false;
    };
  }, [selection, inputMaxBytes]);

  return selection?.cameraAt ?? (known?.of === selection ? known?.time : undefined);
}

/** A camera photo can't be stored without a time, so the date of the file stands in for a missing one. */
async function readOwnTime(file: File, inputMaxBytes: number): Promise<string> {
  const capturedAt = await readBlobBytes(file.slice(0, inputMaxBytes)).then(
    (bytes) => readPhotoExif(bytes, true).capturedAt,
    () => null, // Saving the photo reports that the file is unreadable.
  );
  return capturedAt ?? new Date(file.lastModified).toISOString();
}
