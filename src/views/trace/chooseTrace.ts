import type { RouteTrace } from '../../core/contracts/routeTrace.ts';
import type { QueuedOperation } from '../../offline/offlineTypes.ts';
import { classifyOperation } from '../../offline/queue/classifyOperation.ts';

export interface ServerTrace {
  readonly trace: RouteTrace;
  /** Ids of the splice operations that this device had delivered before the server was asked. */
  readonly deliveredSplices: ReadonlySet<string>;
}

/**
 * Returns the server's trace, or the device's until the server has answered. If the server's trace may lack a
 * splice, the device's is preferred, too, but only if the device has the whole project.
 */
export function chooseTrace(
  server: ServerTrace | undefined,
  device: RouteTrace | null,
  operations: readonly QueuedOperation[],
): RouteTrace | null {
  if (!server) return device;
  const isDeviceAhead = device !== null && !device.partialOffline && lacksSplice(server, operations);
  return isDeviceAhead ? device : server.trace;
}

/**
 * Whether the server's trace may lack a splice made on this device, because it was delivered after the request or
 * is still queued.
 */
export function lacksSplice(
  { trace, deliveredSplices }: ServerTrace,
  operations: readonly QueuedOperation[],
): boolean {
  return operations.some(
    (operation) =>
      isSpliceOf(trace.projectId, operation) &&
      (classifyOperation(operation).isPendingSync ||
        (operation.syncStatus === 'SYNCED' && !deliveredSplices.has(operation.wire.operationId))),
  );
}

export function listDeliveredSplices(
  projectId: string,
  operations: readonly QueuedOperation[],
): ReadonlySet<string> {
  return new Set(
    operations
      .filter((operation) => operation.syncStatus === 'SYNCED' && isSpliceOf(projectId, operation))
      .map(({ wire }) => wire.operationId),
  );
}

function isSpliceOf(projectId: string, { wire }: QueuedOperation): boolean {
  return wire.projectId === projectId && wire.operationType.startsWith('SPLICE_');
}
