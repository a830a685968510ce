import { useQuery } from '@tanstack/react-query';
import { type ApiPath, apiPath } from '../core/api/apiPath.ts';
import { type QueryKey, queryKeys } from '../core/api/queryKeys.ts';
import { countQuery } from '../core/api/readQuery.ts';
import type { WorkObjectKind } from '../core/contracts/work.ts';

interface Place {
  readonly projectId: string;
  readonly kind: WorkObjectKind;
  readonly objectId: string;
}

interface Comments {
  /** Of the same family as the list, so that both are read anew together. */
  readonly key: QueryKey;
  readonly path: ApiPath;
}

/** How many photos and comments an object has; absent until the server has said so. */
export function useObjectCounts(place: Place, comments: Comments) {
  const { projectId, kind, objectId } = place;
  const { data: photoCount } = useQuery(
    countQuery(
      queryKeys.photosCount(place),
      apiPath`/projects/${projectId}/work-photos/list/${kind}/${objectId}?page=1`,
    ),
  );
  const { data: commentCount } = useQuery(countQuery(comments.key, comments.path));
  return { photoCount, commentCount };
}
