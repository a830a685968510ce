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
  /** In the same query family as the list of comments, so that both are refetched together. */
  readonly key: QueryKey;
  readonly path: ApiPath;
}

/** The numbers of photos and comments of an object; undefined until they are loaded. */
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
