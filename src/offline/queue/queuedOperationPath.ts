import type { QueuedOperation } from '../offlineTypes.ts';
import { classifyOperation } from './classifyOperation.ts';

type QueueScreen = 'queue' | 'conflicts';

/** URL of an operation in the queue, or in the list of operations that need attention. */
export function queuedOperationPath(screen: QueueScreen, projectId: string, operationId: string): string {
  return `/offline?screen=${screen}&project=${projectId}#${operationId}`;
}

/** URL of the first operation that needs attention, or else of the first pending one. */
export function dueOperationPath(screen: QueueScreen, operations: readonly QueuedOperation[]): string {
  const due =
    operations.find((operation) => classifyOperation(operation).requiresAttention) ??
    operations.find((operation) => classifyOperation(operation).isPendingSync);
  return due
    ? queuedOperationPath(screen, due.wire.projectId, due.wire.operationId)
    : `/offline?screen=${screen}`;
}
