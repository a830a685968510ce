import type { RouteTrace } from '../../core/contracts/routeTrace.ts';
import type { QueuedOperation } from '../../offline/offlineTypes.ts';
import { classifyOperation } from '../../offline/queue/classifyOperation.ts';

export interface ServerTrace {
  readonly trace: RouteTrace;
  /** The operations of this device's splices that had arrived when the server was asked. */
  readonly deliveredSplices: ReadonlySet<string>;
}

/** The server's answer, unless the device knows of a splice that it lacks and holds the whole project. */
export function chooseTrace(
  server: ServerTrace | undefined,
  device: RouteTrace | null,
  operations: readonly QueuedOperation[],
): RouteTrace | null {
  if (!server) return device;
  const isDeviceAhead = device !== null && !device.partialOffline && lacksSplice(server, operations);
  return isDeviceAhead ? device : server.trace;
}

/** Whether something was spliced on this device since the server was asked, or hadn't arrived by then. */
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
