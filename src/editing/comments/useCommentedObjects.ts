import { useQuery } from '@tanstack/react-query';
import { apiPath } from '../../core/api/apiPath.ts';
import { queryKeys } from '../../core/api/queryKeys.ts';
import { readQuery } from '../../core/api/readQuery.ts';
import { ActivityPage, type ObjectReference } from '../../core/contracts/history.ts';
import type { WorkComment, WorkObject } from '../../core/contracts/work.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import { useOfflineData } from '../../offline/hooks/useOfflineData.ts';
import { findStoredPackage } from '../../offline/packages/findStoredPackage.ts';

/**
 * Returns the objects of the comments, by id. Most of them are in `listed` or stored on the device. For others, the
 * project's log is fetched, since its entries about new comments name the objects.
 */
export function useCommentedObjects(
  projectId: string,
  comments: readonly WorkComment[],
  listed: readonly WorkObject[],
): ReadonlyMap<string, ObjectReference> {
  const offline = useOfflineData();
  const stored = findStoredPackage(offline, projectId)?.objects ?? [];
  const wanted = new Set(comments.flatMap(({ objectId }) => objectId ?? []));
  const known = [...stored, ...listed].filter(({ id }) => wanted.has(id)).map(referTo);
  const isComplete = new Set(known.map(({ id }) => id)).size === wanted.size;
  const path = apiPath`/projects/${projectId}/activity?page=1&action=COMMENT_CREATED`;
  const { data } = useQuery({
    ...readQuery(queryKeys.activity(projectId, path), path, ActivityPage),
    enabled: offline.ready && !offline.localOnly && !isComplete,
  });
  const logged = data?.items.map(({ object }) => object) ?? [];
  return new Map([...logged, ...known].map((object) => [object.id, object]));
}

function referTo({ id, kind, label, address }: WorkObject): ObjectReference {
  return { id, kind, label: [cleanLabel(label, kind), cleanLabel(address, '')].filter(Boolean).join(' · ') };
}
