import { apiPath } from '../../core/api/apiPath.ts';
import type { OfflinePackage } from '../../core/contracts/offlinePackage.ts';
import type { QueuedOperation } from '../offlineTypes.ts';
import { findCableOfEnd } from '../packages/findStoredValues.ts';
import { readPackage } from '../packages/readPackage.ts';
import { mayBeKnown } from '../queue/classifyOperation.ts';
import type { DeliveryBook } from './createDeliveryBook.ts';
import type { RunProjects } from './createRunProjects.ts';
import type { RunRequests } from './createRunRequests.ts';
import type { RunProgress } from './runProgress.ts';

interface Surroundings {
  readonly requests: RunRequests;
  readonly projects: RunProjects;
  readonly book: DeliveryBook;
}

/** False when some of the batch can't be sent as things stand, so that it has to be chosen anew. */
export type CheckDrums = (run: RunProgress, batch: readonly QueuedOperation[]) => Promise<boolean>;

/**
 * A drum belongs to the whole cable, but only its ends have versions: the server would let the drum of the crew at one end
 * silently take the place of the other crew's. So whoever sets one looks first.
 */
export function createDrumCheck({ requests, projects, book }: Surroundings): CheckDrums {
  return async (run, batch) => {
    const drums = batch.filter(({ wire, seen }) => seen && 'cableDrumId' in wire.payload);
    const [first] = drums;
    if (!first) return true;
    const { projectId } = first.wire;
    try {
      // Where only the answer was lost, whatever has been chosen since came after it.
      await projects.findApplied(run, projectId, idsOf(drums.filter(mayBeKnown)));
      if (!run.reachable.has(projectId)) return false;
      const unapplied = drums.filter(({ wire }) => !run.appliedIds.has(wire.operationId));
      // Any object at a cable brings the cable along.
      const objectIds = new Set(unapplied.flatMap(({ cable }) => cable?.objectIds[0] ?? []));
      if (objectIds.size === 0) return true;
      const path = apiPath`/projects/${projectId}/offline/package?ids=${[...objectIds].join()}`;
      const present = readPackage(projectId, await requests.ask(run, path));
      const contested = unapplied.filter((operation) => isContested(operation, unapplied, present));
      if (contested.length === 0) return true;
      const outcome = { type: 'CONFLICT', code: 'STALE_WRITE' } as const;
      const answers = contested.map((operation) => ({ operation, outcome }));
      if (await book.markAsSent(run, contested)) await book.takeAnswers(run, answers);
    } catch (failure) {
      if (await book.markAsSent(run, drums)) await book.takeFailure(run, drums, failure);
    }
    return false;
  };
}

/** Whether the cable has another drum by now than its user has seen and than he has chosen. */
function isContested(
  { wire, seen }: QueuedOperation,
  unapplied: readonly QueuedOperation[],
  present: OfflinePackage,
): boolean {
  const cable = findCableOfEnd(present, wire.objectId);
  // What he saw was his own choice before, which goes out with this one.
  const isCorrection = idsOf(unapplied).some((id) => wire.dependsOn.includes(id));
  if (!cable || isCorrection || !('cableDrumId' in wire.payload)) return false;
  const drumId = cable.cableDrumId ?? null;
  return drumId !== seen?.cableDrumId && drumId !== wire.payload.cableDrumId;
}

function idsOf(operations: readonly QueuedOperation[]): string[] {
  return operations.map(({ wire }) => wire.operationId);
}
