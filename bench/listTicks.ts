import type { FieldOperationRequest, StoredPackage } from '../src/offline/offlineTypes.ts';
import { snapshotIssuedAt } from '../src/offline/packages/snapshotIssuedAt.ts';

/** Every open item of every cabinet, to be ticked or opened again. */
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
