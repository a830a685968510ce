import { useEffect } from 'react';
import { listenTo } from '../../core/platform/listenTo.ts';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';
import type { FieldRoute } from '../workspace/ObjectPages.tsx';

/**
 * The office may have changed the object since the device fetched it: whoever opens its page, or comes back to it, sees it as
 * it is now.
 */
export function useFreshObject(route: FieldRoute, canFetch: boolean, isJustFetched: boolean): void {
  const layer = useOfflineLayer();
  const { projectId, objectId, cableId, assignmentId } = route;
  const recordId = objectId ?? cableId ?? assignmentId;
  useEffect(() => {
    if (!canFetch || recordId === undefined) return;
    const renew = () => {
      if (document.visibilityState === 'visible') layer.renewInPassing(projectId, [recordId]);
    };
    if (!isJustFetched) renew();
    return listenTo(document, ['visibilitychange'], renew);
  }, [layer, projectId, recordId, canFetch, isJustFetched]);
}
