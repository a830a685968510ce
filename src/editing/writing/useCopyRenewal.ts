import type { ApiPath } from '../../core/api/apiPath.ts';
import { type Changed, isStoredOnDevices } from '../../core/api/refreshQueries.ts';
import { uuid } from '../../core/contracts/fields.ts';
import { useOfflineLayer } from '../../offline/hooks/useOfflineLayer.ts';

/**
 * What is written online holds on the device too, also when the signal goes right after: the copy there is renewed behind
 * the screen, wherever it holds a record that the write or its answer names.
 */
export function useCopyRenewal(changed: Changed): (path: ApiPath, answer: unknown) => void {
  const layer = useOfflineLayer();
  return (path, answer) => {
    const [projectId] = path.startsWith('/projects/') ? path.split('/').filter(isId) : [];
    if (projectId === undefined || !isStoredOnDevices(changed)) return;
    layer.renewInBackground(projectId, listWritten(path, answer));
  };
}

/** None stands for the whole project: what had to be previewed changes whatever depends on it. */
export function listWritten(path: ApiPath, answer: unknown): string[] {
  if (path.endsWith('/apply')) return [];
  const ids = [...path.split('/'), ...Object.values(Object(answer))].filter(isId);
  return [...new Set(ids)];
}

function isId(value: unknown): value is string {
  return uuid.safeParse(value).success;
}
