import { useMemo } from 'react';
import type { OperationPayload } from '../core/contracts/operations.ts';
import { useOfflineLayer } from '../offline/hooks/useOfflineLayer.ts';
import { decodeBase64 } from '../offline/vault/base64.ts';
import { useImageUrl } from './useImageUrl.ts';

interface Image {
  readonly thumbnail?: boolean;
  readonly mime?: OperationPayload<'PHOTO_UPLOAD'>['mime'];
}

/** Returns the image of a queued photo, decrypted only while it is shown. Reads nothing if there is no id. */
export function useLocalPhoto(
  operationId: string | undefined,
  { thumbnail = false, mime = 'image/jpeg' }: Image,
) {
  const layer = useOfflineLayer();
  const load = useMemo(() => {
    if (operationId === undefined) return undefined;
    return async () => {
      const text = await layer.readPhotoData(operationId, thumbnail);
      return new Blob([decodeBase64(text)], { type: mime });
    };
  }, [layer, operationId, thumbnail, mime]);
  return useImageUrl(load);
}
