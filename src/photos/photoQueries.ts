import { useQuery } from '@tanstack/react-query';
import { ApiError } from '../core/api/ApiError.ts';
import { apiPath, withQuery } from '../core/api/apiPath.ts';
import { queryKeys } from '../core/api/queryKeys.ts';
import { readQuery } from '../core/api/readQuery.ts';
import type { PhotoScope } from '../core/contracts/photos.ts';
import { PhotoContext, ServerPhotoPage } from '../core/contracts/workPhotos.ts';
import type { PhotoTarget } from './photoRequest.ts';

/** Fetches the data about an object that is needed to take photos of it. */
export function usePhotoContext(target: PhotoTarget, initialScope: PhotoScope | undefined, enabled: boolean) {
  const assignmentId = initialScope?.type === 'SPLICE' ? initialScope.assignmentId : undefined;
  const path = apiPath`/projects/${target.projectId}/work-photos/context/${target.kind}/${target.objectId}`;
  return useQuery({
    ...readQuery(
      queryKeys.photoContext(target, initialScope),
      withQuery(path, { assignmentId }),
      PhotoContext,
      { lists: ['scopes'] },
    ),
    enabled,
    retry: false,
  });
}

/** Fetches a page of the photos on the server. `filter` is a scope as canonical JSON, or empty for all photos. */
export function useServerPhotos(
  target: PhotoTarget,
  { page, filter }: { readonly page: number; readonly filter: string },
  enabled: boolean,
) {
  const path = apiPath`/projects/${target.projectId}/work-photos/list/${target.kind}/${target.objectId}`;
  const query = { page, scope: filter === '' ? undefined : filter };
  return useQuery({
    ...readQuery(queryKeys.photos(target, page, filter), withQuery(path, query), ServerPhotoPage),
    enabled,
    retry: false,
    staleTime: 0, // Photos may have arrived since the section was last open.
    // Keeps the previous page, but not the photos of another object.
    placeholderData: (previous, query) => (query?.queryKey.includes(target.objectId) ? previous : undefined),
  });
}

/**
 * Whether the server itself denies access. A refusal without an error code comes from a gateway and doesn't count.
 */
export function isAccessDenied(error: unknown): boolean {
  return error instanceof ApiError && error.hasOwnCode && [401, 403, 404].includes(error.status);
}
