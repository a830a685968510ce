import { apiPath } from '../core/api/apiPath.ts';
import { API_ORIGIN, buildApiUrl } from '../core/api/serverClient.ts';

interface Props {
  readonly projectId: string;
  readonly photoId: string;
  readonly size: 'thumb' | 'image';
  readonly alt: string;
}

/** An image from the server. The browser loads it itself and sends the session cookie. */
export function ServerPhotoImage({ projectId, photoId, size, alt }: Props) {
  return (
    <img
      src={buildApiUrl(apiPath`/projects/${projectId}/work-photos/${photoId}/${size}`)}
      crossOrigin={API_ORIGIN === '' ? undefined : 'use-credentials'}
      loading={size === 'thumb' ? 'lazy' : undefined}
      alt={alt}
    />
  );
}
