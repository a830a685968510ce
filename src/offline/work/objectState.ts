import type { ConstructionStatus } from '../../core/contracts/enumerations.ts';
import type { SnapshotData } from '../../core/contracts/offlinePackage.ts';
import type { WorkObject } from '../../core/contracts/work.ts';

/**
 * An object's state in lists, on the map and on field-work pages. Whether it needs attention is shown separately.
 */
export function objectState(object: WorkObject, snapshot?: SnapshotData | null): ConstructionStatus {
  if (snapshot?.status) return snapshot.status;
  if (object.status === 'COMPLETED' || object.status === 'NOT_STARTED') return object.status;
  return object.status === 'ACTIVE' || hasBegun(object) ? 'IN_PROGRESS' : 'NOT_STARTED';
}

export function hasBegun({ components = [], assignments = [] }: WorkObject): boolean {
  return (
    components.some(({ done }) => done > 0) ||
    assignments.some(({ progress }) => progress.startedAt || progress.completed)
  );
}
