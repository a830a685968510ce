/*
 * Reassigns one end of a cable to a POP after checking that neither the cable's state nor a plan
 * stands in the way. All refusals come before the first change to the records. The old direction
 * is then removed, the versions of cable and end are raised, and the end gets its new point.
 */
import type { PopTransferInput } from '../../src/core/contracts/cables.ts';
import type { Change } from '../Change.ts';
import { found, nextVersion, Refusal } from '../Refusal.ts';
import { plansWithCable } from '../records/findPlan.ts';
import { findStaged } from '../records/findStaged.ts';
import { hasCompletedWork } from '../records/hasCompletedWork.ts';
import type { CableEndRecord, CableRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import { logActivity } from './logActivity.ts';
import { removeDirection } from './removeCable.ts';

/**
 * Moves a cable's end to the right POP. For older cables that come from a POP but don't end at one in the records.
 */
export function transferCableEnd(
  project: ProjectRecord,
  cable: CableRecord,
  change: Change,
  { version, popId, side, reason, acknowledgeCompletedWork }: PopTransferInput,
): void {
  const next = nextVersion(cable.version, version);
  const pop = found(project.pops.get(popId));
  const [a, b] = cable.ends;
  const [end, opposite] = side === 'A' ? [a, b] : [b, a];
  // The order of the arguments matters: the first end is the one that moves, the second stays and
  // must be at a Muffe.
  checkTransfer(project, cable, end, opposite);
  if (hasCompletedWork(project, cable) && !acknowledgeCompletedWork) {
    throw new Refusal(409, 'COMPLETED_WORK_CONFIRMATION_REQUIRED');
  }
  // This needs the former point, so it must run before end.point is overwritten below.
  removeDirection(project, change, cable, end.point);
  cable.version = next;
  cable.updatedAt = change.at;
  end.version += 1;
  end.updatedAt = change.at;
  end.point = { kind: 'Pop', id: popId };
  // The end is left without a microduct, since the former one was recorded for the old place.
  end.microductId = null;
  const changes = { side, reason, targetLabel: pop.designation };
  logActivity(project, change, 'CABLE_END_TRANSFERRED', 'CableConnection', cable.id, changes);
}

function checkTransfer(
  project: ProjectRecord,
  cable: CableRecord,
  end: CableEndRecord,
  opposite: CableEndRecord,
): void {
  // Both ends count, so a cable that already has a POP at either end is refused.
  const hasPop = cable.ends.some(({ point }) => point.kind === 'Pop');
  if (cable.rezizCount === null || cable.origin !== 'POP' || hasPop) {
    throw new Refusal(409, 'TRANSFER_NOT_ALLOWED');
  }
  // A prepared technical change would move the end back.
  if (findStaged(project, cable.id) !== undefined) throw new Refusal(409, 'TECHNICAL_CHANGE_EXISTS');
  if (opposite.point.kind !== 'Muffe') throw new Refusal(409, 'TRANSFER_NEEDS_MUFFE');
  // Only plans of the object that the end leaves are considered. A draft or approved plan there
  // blocks the transfer; superseded ones and plans at the opposite end don't.
  const plansAtEnd = plansWithCable(project, cable.id).filter(({ ownerId }) => ownerId === end.point.id);
  if (plansAtEnd.some(({ status }) => status !== 'SUPERSEDED')) {
    throw new Refusal(409, 'TRANSFER_PLAN_IN_USE');
  }
}
