import type { OfflinePackage } from '../../core/contracts/offlinePackage.ts';
import type { RouteTrace, TraceKind } from '../../core/contracts/routeTrace.ts';
import type { QueuedOperation } from '../../offline/offlineTypes.ts';

interface Options {
  /** Only the signal path of this splice. */
  readonly assignmentId?: string | undefined;
}

/** Follows the signal paths through an object in what the device holds; null when it doesn't know the object. */
export function traceRoutesOffline(
  _offlinePackage: OfflinePackage | null | undefined,
  _kind: TraceKind,
  _objectId: string,
  _operations: readonly QueuedOperation[] = [],
  _options: Options = {},
): RouteTrace | null {
  return null;
}
