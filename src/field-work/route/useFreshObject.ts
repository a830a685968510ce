import { useEffect } from 'react';
import { listenTo } from '../../core/platform/listenTo.ts';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';
import type { FieldRoute } from '../workspace/ObjectPages.tsx';

/** As often as lists look for news. */
const PAUSE_MS = 30_000;

/**
 * The office may have changed the object since the device fetched it, or have withdrawn its project: whoever opens its page,
 * stays there or comes back to it, sees it as it is now.
 */
export function useFreshObject(route: FieldRoute, canFetch: boolean, isJustFetched: boolean): void {
  const layer = useOfflineLayer();
  const { projectId, objectId, cableId, assignmentId } = route;
  const recordId = objectId ?? cableId ?? assignmentId;
  useEffect(() => {
    if (!canFetch || recordId === undefined) return;
    const renew = () => {
      if (document.visibilityState === 'visible') layer.renewInBackground(projectId, [recordId]);
    };
    if (!isJustFetched) renew();
    const timer = setInterval(renew, PAUSE_MS);
    const stopListening = listenTo(document, ['visibilitychange'], renew);
    return () => {
      clearInterval(timer);
      stopListening();
    };
  }, [layer, projectId, recordId, canFetch, isJustFetched]);
}
