import type { PackageCable } from '../../core/contracts/offlinePackage.ts';
import { useRemoved } from '../../editing/forms/useRemoved.ts';
import type { ObjectWork } from './ObjectWork.ts';

/**
 * Returns the object's former cables that may be the subject of unsaved input. A cable that the office has moved is
 * returned with its present ends, so that the dialogs for markers notice the move.
 */
export function useRemovedCables({ object, remaining, cables }: ObjectWork): PackageCable[] {
  const removed = useRemoved(object.id, remaining.cables, ({ id }) => id);
  return removed.map((former) => cables.find(({ id }) => id === former.id) ?? former);
}
