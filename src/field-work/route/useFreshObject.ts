import { useEffect } from 'react';
import { listenTo } from '../../core/platform/listenTo.ts';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';
import type { FieldRoute } from '../workspace/ObjectPages.tsx';

/** The same interval as for lists of remaining work (see `useRemainingWorkQuery`). */
const PAUSE_MS = 30_000;

/**
 * Refreshes the device's copy of an object when its page is opened, regularly while the page is visible, and when
 * the user returns to it. The office may have changed the object, or revoked access to its project.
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
