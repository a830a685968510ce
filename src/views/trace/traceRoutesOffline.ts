import {
  DEVICE_TRACE,
  type RouteTrace,
  type TracedRoute,
  type TraceKind,
} from '../../core/contracts/routeTrace.ts';
import { cleanLabel } from '../../core/display/cleanLabel.ts';
import type { QueuedOperation, StoredPackage } from '../../offline/offlineTypes.ts';
import { type Network, readNetwork } from './indexNetwork.ts';
import { listSpliceSources, listStartTubes } from './listStartTubes.ts';
import { orderRoutes } from './orderRoutes.ts';
import { summarizeTrace } from './summarizeRoutes.ts';
import { traceTube } from './traceTube.ts';

interface Options {
  /** Limits the trace to the signal path of this splice. */
  readonly assignmentId?: string | undefined;
}

/**
 * Traces the signal paths through an object in the stored package. Returns null if the package lacks the object.
 */
export function traceRoutesOffline(
  offlinePackage: StoredPackage | null | undefined,
  kind: TraceKind,
  objectId: string,
  operations: readonly QueuedOperation[] = [],
  { assignmentId }: Options = {},
): RouteTrace | null {
  const known = readNetwork(offlinePackage, operations);
  const root = known && findRoot(known, kind, objectId);
  if (!offlinePackage || !root) return null;

  const network = { ...known, conflicts: findConflicts(offlinePackage, operations) };
  const startTubes = assignmentId
    ? listSpliceSources(network, ({ assignment }) => assignment.id === assignmentId)
    : listStartTubes(network, kind, objectId);
  const routes = new Map<string, TracedRoute>();
  for (const { cableId, number } of startTubes) {
    const cable = network.cables.get(cableId);
    const route = cable && traceTube(network, cable, number);
    if (route && !routes.has(route.id)) routes.set(route.id, route);
  }

  const partialOffline = offlinePackage.preparation?.complete === false;
  return {
    projectId: offlinePackage.project.id,
    root: { kind, id: objectId, label: cleanLabel(root.label, objectId) },
    source: DEVICE_TRACE,
    partialOffline,
    summary: summarizeTrace([...routes.values()]),
    routes: orderRoutes([...routes.values()]),
    warnings: partialOffline ? ['PARTIAL_OFFLINE'] : [],
  };
}

function findRoot({ findObject, cables }: Network, kind: TraceKind, id: string) {
  if (kind === 'CableConnection') return cables.get(id);
  const object = findObject(id);
  return object?.kind === kind ? object : undefined;
}

/**
 * Returns the splices with a queued change in conflict with the server. Reads the queue, since the overlay doesn't
 * contain refused changes.
 */
function findConflicts(
  { project, user }: StoredPackage,
  operations: readonly QueuedOperation[],
): ReadonlySet<string> {
  const conflicts = operations.filter(
    ({ syncStatus, wire }) =>
      syncStatus === 'CONFLICT' &&
      wire.operationType.startsWith('SPLICE_') &&
      wire.projectId === project.id &&
      wire.userId === user.id,
  );
  return new Set(conflicts.map(({ wire }) => wire.objectId));
}
