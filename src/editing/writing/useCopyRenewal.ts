import type { ApiPath } from '../../core/api/apiPath.ts';
import { type Changed, isStoredOnDevices } from '../../core/api/refreshQueries.ts';
import { uuid } from '../../core/contracts/fields.ts';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';

/**
 * Refreshes the device's copy in the background after an online write, so that the change is also there if the
 * connection is lost. Only refreshes the objects that contain records named by the write or its answer.
 */
export function useCopyRenewal(changed: Changed): (path: ApiPath, answer: unknown) => void {
  const layer = useOfflineLayer();
  return (path, answer) => {
    const [projectId] = path.startsWith('/projects/') ? path.split('/').filter(isId) : [];
    if (projectId === undefined || !isStoredOnDevices(changed)) return;
    layer.renewInBackground(projectId, listWritten(path, answer));
  };
}

/**
 * Returns the ids of the records that a write names. An empty list stands for the whole project, since a previewed
 * change also affects everything that depends on it.
 */
export function listWritten(path: ApiPath, answer: unknown): string[] {
  if (path.endsWith('/apply')) return [];
  const ids = [...path.split('/'), ...Object.values(Object(answer))].filter(isId);
  return [...new Set(ids)];
}

function isId(value: unknown): value is string {
  return uuid.safeParse(value).success;
}
