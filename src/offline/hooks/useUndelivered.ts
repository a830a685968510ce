import type { QueuedOperation, StoredPackage } from '../offlineTypes.ts';
import { applyPendingOperations } from '../packages/applyPendingOperations.ts';
import { findStoredPackage } from '../packages/findStoredPackage.ts';
import { indexPackage } from '../packages/indexPackage.ts';
import { memoizeByReference } from '../packages/memoizeByReference.ts';
import { classifyOperation } from '../queue/classifyOperation.ts';
import { describeRemainingWork } from '../work/describeRemainingWork.ts';
import { findAttention } from '../work/findAttention.ts';
import { useOfflineData } from './useOfflineData.ts';

interface Undelivered {
  readonly isWaiting: boolean;
  /** The first operation that needs the user's attention. */
  readonly refused?: QueuedOperation | undefined;
}

/** Whether work for an object, or anywhere in a project, still waits for delivery or was refused. */
export function useUndelivered(projectId: string, objectId?: string): Undelivered {
  const offline = useOfflineData();
  const { operations } = offline;
  if (objectId === undefined) return sumUpProjects(operations).get(projectId) ?? NOTHING;
  const stored = findStoredPackage(offline, projectId);
  if (!stored || operations.length === 0) return NOTHING;
  const overlay = applyPendingOperations(stored, operations);
  // Looked up by index, since the list beside the map calls this hook for each of its many objects.
  const [position = -1] = indexPackage(stored).objects.get(objectId) ?? [];
  const object = overlay.objects[position];
  return {
    isWaiting: object !== undefined && describeRemainingWork(overlay, object).local,
    refused: attentionIn(operations)(stored).get(objectId),
  };
}

const NOTHING: Undelivered = { isWaiting: false };

// Memoized, since a list calls the hook for each of its rows.
const attentionIn = memoizeByReference((operations: readonly QueuedOperation[]) =>
  memoizeByReference((stored: StoredPackage) => findAttention(stored, operations)),
);

const sumUpProjects = memoizeByReference((operations: readonly QueuedOperation[]) => {
  const byProject = new Map<string, Undelivered>();
  for (const operation of operations) {
    const { projectId } = operation.wire;
    const { isWaiting, refused } = byProject.get(projectId) ?? NOTHING;
    const { isPendingSync, requiresAttention } = classifyOperation(operation);
    byProject.set(projectId, {
      isWaiting: isWaiting || isPendingSync,
      refused: refused ?? (requiresAttention ? operation : undefined),
    });
  }
  return byProject;
});
