import { apiPath } from '../../core/api/apiPath.ts';
import type { OfflinePackage } from '../../core/contracts/offlinePackage.ts';
import type { QueuedOperation } from '../offlineTypes.ts';
import { findCableOfEnd } from '../packages/findStoredValues.ts';
import { readPackage } from '../packages/readPackage.ts';
import { mayBeKnown } from '../queue/classifyOperation.ts';
import type { OperationQueue } from '../queue/createOperationQueue.ts';
import { storeUnlessFull } from '../vault/storeUnlessFull.ts';
import type { DeliveryRecorder } from './createDeliveryRecorder.ts';
import type { RunProjects } from './createRunProjects.ts';
import type { RunRequests } from './createRunRequests.ts';
import type { RunProgress } from './runProgress.ts';

interface Dependencies {
  readonly requests: RunRequests;
  readonly projects: RunProjects;
  readonly queue: OperationQueue;
  readonly recorder: DeliveryRecorder;
}

/** Returns false if a part of the batch can't be sent as it is: the caller then selects a new batch. */
export type CheckDrums = (run: RunProgress, batch: readonly QueuedOperation[]) => Promise<boolean>;

/**
 * A drum belongs to the whole cable, but only the cable's ends have versions. The server therefore wouldn't notice
 * that a crew at one end overwrites the drum set by the crew at the other end, so the device checks before sending.
 */
export function createDrumCheck({ requests, projects, queue, recorder }: Dependencies): CheckDrums {
  return async (run, batch) => {
    const drums = batch.filter(({ wire, seen }) => seen && 'cableDrumId' in wire.payload);
    const [first] = drums;
    if (!first) return true;
    const { projectId } = first.wire;
    try {
      // If a choice was applied and only its answer lost, any other drum was chosen later: no conflict.
      const doubtful = drums.filter(mayBeKnown).map(({ wire }) => wire.operationId);
      await projects.findApplied(run, projectId, doubtful);
      if (!run.reachable.has(projectId)) return false;
      const unapplied = drums.filter(({ wire }) => !run.appliedIds.has(wire.operationId));
      // The package of any object at a cable contains the cable. The office may have moved one of its ends.
      const objectIds = new Set(unapplied.flatMap(({ cable }) => cable?.objectIds ?? []));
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
      // `takeAnswers` only changes operations that are marked as sent.
      if (await recorder.markAsSent(run, contested)) await recorder.takeAnswers(run, answers);
    } catch (failure) {
      if (await recorder.markAsSent(run, drums)) await recorder.takeFailure(run, drums, failure);
    }
    return false;
  };
}

/**
 * Returns an empty list if the cable still has the drum that the user knew of. Otherwise returns the user's choice,
 * and whether it is the cable's present drum.
 */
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

/**
 * The drum that the user knew of. The user's own earlier choice doesn't count if another user had already made the
 * same one (`sharesDrum`): a new choice would also replace that user's.
 */
function readKnownDrum(
  { wire, seen }: QueuedOperation,
  find: (operationId: string) => QueuedOperation | undefined,
): unknown {
  const before = wire.dependsOn
    .map(find)
    .findLast((earlier) => earlier && 'cableDrumId' in earlier.wire.payload);
  return before?.sharesDrum ? readKnownDrum(before, find) : (seen?.cableDrumId ?? null);
}
