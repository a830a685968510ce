import type { FieldOperationRequest, StoredPackage } from '../src/offline/offlineTypes.ts';
import { snapshotIssuedAt } from '../src/offline/packages/snapshotIssuedAt.ts';

/** For each open checklist item of all cabinets, a function that creates the request to check or uncheck it. */
export function listTicks(stored: StoredPackage): ((completed: boolean) => FieldOperationRequest)[] {
  return stored.snapshots.flatMap(({ id: objectId, data: { checklist = [] } }) =>
    checklist.flatMap(({ item, completed: isDone, version: baseVersion }) => {
      if (!item || item.code === 'CASSETTES' || isDone) return [];
      return (completed: boolean): FieldOperationRequest => ({
        projectId: stored.project.id,
        objectId,
        objectType: 'Kvz',
        operationType: 'KVZ_CHECKLIST',
        payload: { code: item.code, completed },
        baseVersion,
        snapshotAt: snapshotIssuedAt(stored, { objectId }),
      });
    }),
  );
}
