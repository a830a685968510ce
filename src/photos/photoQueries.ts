import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { ApiError } from '../core/api/ApiError.ts';
import { apiPath, withQuery } from '../core/api/apiPath.ts';
import { apiFetch } from '../core/api/serverClient.ts';
import type { PhotoScope } from '../core/contracts/photos.ts';
import { PhotoContext, ServerPhotoPage } from '../core/contracts/workPhotos.ts';
import type { PhotoTarget } from './photoRequest.ts';

/** What the server knows of the object that photos are taken of. */
export function usePhotoContext(
  { projectId, kind, objectId }: PhotoTarget,
  initialScope: PhotoScope | undefined,
  enabled: boolean,
) {
  const assignmentId = initialScope?.type === 'SPLICE' ? initialScope.assignmentId : undefined;
  return useQuery({
    queryKey: ['photos-context', projectId, kind, objectId, initialScope],
    queryFn: async () => {
      const path = apiPath`/projects/${projectId}/work-photos/context/${kind}/${objectId}`;
      return PhotoContext.parse(await apiFetch(withQuery(path, { assignmentId })));
    },
    enabled,
    retry: false,
  });
}

/** One page of the photos that have arrived; `filter` is a scope as canonical JSON, or empty. */
export function useServerPhotos(
  { projectId, kind, objectId }: PhotoTarget,
  { page, filter }: { readonly page: number; readonly filter: string },
  enabled: boolean,
) {
  return useQuery({
    queryKey: ['photos', projectId, kind, objectId, page, filter],
    queryFn: async () => {
      const path = apiPath`/projects/${projectId}/work-photos/list/${kind}/${objectId}`;
      const query = { page, scope: filter === '' ? undefined : filter };
      return ServerPhotoPage.parse(await apiFetch(withQuery(path, query)));
    },
    enabled,
    retry: false,
    staleTime: 0, // A photo may have arrived since the section was last open.
    placeholderData: keepPreviousData,
  });
}

/** A gateway's bare refusal says nothing about the photos. */
export function isAccessDenied(error: unknown): boolean {
  return error instanceof ApiError && error.hasOwnCode && [401, 403, 404].includes(error.status);
}
