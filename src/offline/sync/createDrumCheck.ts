import { apiPath } from '../../core/api/apiPath.ts';
import type { OfflinePackage } from '../../core/contracts/offlinePackage.ts';
import type { QueuedOperation } from '../offlineTypes.ts';
import { findCableOfEnd } from '../packages/findStoredValues.ts';
import { readPackage } from '../packages/readPackage.ts';
import { mayBeKnown } from '../queue/classifyOperation.ts';
import type { OperationQueue } from '../queue/createOperationQueue.ts';
import { storeUnlessFull } from '../vault/storeUnlessFull.ts';
import type { DeliveryBook } from './createDeliveryBook.ts';
import type { RunProjects } from './createRunProjects.ts';
import type { RunRequests } from './createRunRequests.ts';
import type { RunProgress } from './runProgress.ts';

interface Surroundings {
  readonly requests: RunRequests;
  readonly projects: RunProjects;
  readonly queue: OperationQueue;
  readonly book: DeliveryBook;
}

/** False when some of the batch can't be sent as things stand, so that it has to be chosen anew. */
export type CheckDrums = (run: RunProgress, batch: readonly QueuedOperation[]) => Promise<boolean>;

/**
 * A drum belongs to the whole cable, but only its ends have versions: the server would let the drum of the crew at one end
 * silently take the place of the other crew's. So whoever sets one looks first.
 */
export function createDrumCheck({ requests, projects, queue, book }: Surroundings): CheckDrums {
  return async (run, batch) => {
    const drums = batch.filter(({ wire, seen }) => seen && 'cableDrumId' in wire.payload);
    const [first] = drums;
    if (!first) return true;
    const { projectId } = first.wire;
    try {
      // Where only the answer was lost, whatever has been chosen since came after it.
      const doubtful = drums.filter(mayBeKnown).map(({ wire }) => wire.operationId);
      await projects.findApplied(run, projectId, doubtful);
      if (!run.reachable.has(projectId)) return false;
      const unapplied = drums.filter(({ wire }) => !run.appliedIds.has(wire.operationId));
      // Any object at a cable brings the cable along.
      const objectIds = new Set(unapplied.flatMap(({ cable }) => cable?.objectIds[0] ?? []));
      if (objectIds.size === 0) return true;
      const path = apiPath`/projects/${projectId}/offline/package?ids=${[...objectIds].join()}`;
      const present = readPackage(projectId, await requests.ask(run, path));
      const stored = await queue.readAll(run.session);
      const others = unapplied.flatMap((choice) =>
        findOthersDrum(choice, present, (id) => stored.get(id)?.value),
      );
      const shared = others.filter(({ isSame }) => isSame).map(({ choice }) => choice.wire.operationId);
      const changes = shared.map((id) => ({ id, change: () => ({ sharesDrum: true }) as const }));
      await storeUnlessFull(() => queue.change(run.session, changes));
      const contested = others.filter(({ isSame }) => !isSame).map(({ choice }) => choice);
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

/** Whether the cable has a drum by now that its user doesn't know of, and whether he has chosen the same. */
function findOthersDrum(
  choice: QueuedOperation,
  present: OfflinePackage,
  find: (operationId: string) => QueuedOperation | undefined,
): { readonly choice: QueuedOperation; readonly isSame: boolean }[] {
  const cable = findCableOfEnd(present, choice.wire.objectId);
  if (!cable) return [];
  const drumId = cable.cableDrumId ?? null;
  if (drumId === readKnownDrum(choice, find)) return [];
  return [
    { choice, isSame: 'cableDrumId' in choice.wire.payload && choice.wire.payload.cableDrumId === drumId },
  ];
}

/** What he saw may have been his own choice before. If the cable had that from somebody else, he knows less. */
function readKnownDrum(
  { wire, seen }: QueuedOperation,
  find: (operationId: string) => QueuedOperation | undefined,
): unknown {
  const before = wire.dependsOn
    .map(find)
    .findLast((earlier) => earlier && 'cableDrumId' in earlier.wire.payload);
  return before?.sharesDrum ? readKnownDrum(before, find) : (seen?.cableDrumId ?? null);
}
