import type { QueuedOperation } from '../offlineTypes.ts';
import { classifyOperation } from './classifyOperation.ts';

type QueueScreen = 'queue' | 'conflicts';

/** Where an operation stands in the queue, or among what somebody has to look at. */
export function queuedOperationPath(screen: QueueScreen, projectId: string, operationId: string): string {
  return `/offline?screen=${screen}&project=${projectId}#${operationId}`;
}

/** Leads to the first of the operations that somebody has to look at, else to the first that still waits. */
export function dueOperationPath(screen: QueueScreen, operations: readonly QueuedOperation[]): string {
  const due =
    operations.find((operation) => classifyOperation(operation).requiresAttention) ??
    operations.find((operation) => classifyOperation(operation).isPendingSync);
  return due
    ? queuedOperationPath(screen, due.wire.projectId, due.wire.operationId)
    : `/offline?screen=${screen}`;
}
