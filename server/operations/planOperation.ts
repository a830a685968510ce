/*
 * Translates an operation that a device sent into the change it stands for, without making that
 * change yet. `planOperation` first checks the plan that the crew worked with, then looks up the
 * object and returns whether the records already hold the wanted value, together with a closure
 * that makes the change. The closure keeps hold of the records found here, so it should run at
 * once, as it does in `applyOperation`.
 */
import type { OperationWire } from '../../src/core/contracts/operations.ts';
import type { WorkObjectKind } from '../../src/core/contracts/work.ts';
import type { Change } from '../Change.ts';
import { addComment } from '../changes/addComment.ts';
import { changeCableEnd } from '../changes/changeCableEnd.ts';
import { countKvzCassettes, setKvzLabel, setKvzLength, tickKvzItem } from '../changes/changeKvz.ts';
import { changeDirection, chooseMuffeCassettes, tickMuffeItem } from '../changes/changeMuffe.ts';
import { setPopInstallation } from '../changes/changePop.ts';
import { completeSplice, startSplice } from '../changes/changeSplice.ts';
import { found, Refusal } from '../Refusal.ts';
import { findAssignment } from '../records/findPlan.ts';
import { planSignature } from '../records/planSignature.ts';
import type { ProjectRecord } from '../records/project.ts';

/**
 * The change that an operation makes. `isSatisfied` means that the records already have the wanted values. `apply`
 * also checks the version.
 */
export interface PlannedChange {
  /**
   * If true, `applyOperation` reports success without calling `apply`, so an outdated version
   * doesn't matter: when someone else has already ticked an item, ticking it again is no conflict.
   */
  readonly isSatisfied: boolean;
  /**
   * `version` is the operation's `baseVersion`. If this throws, `applyOperation` doesn't record
   * the operation as applied.
   */
  readonly apply: (change: Change, version: number) => void;
}

/** Maps each operation to the change that the corresponding online request makes. */
export function planOperation(project: ProjectRecord, wire: OperationWire): PlannedChange {
  // Comes before the objects are looked up, so work on an outdated plan is refused for that reason
  // even if its object is gone too.
  checkPlan(project, wire);
  const { objectId } = wire;
  switch (wire.operationType) {
    case 'KVZ_CHECKLIST':
    case 'LEGACY_KVZ_CHECKLIST': {
      const kvz = found(project.kvz.get(objectId));
      const { code, completed } = wire.payload;
      return {
        isSatisfied: found(kvz.checklist.find((item) => item.code === code)).completed === completed,
        apply: (change, version) => tickKvzItem(project, kvz, change, code, { completed, version }),
      };
    }
    case 'KVZ_CASSETTES': {
      const kvz = found(project.kvz.get(objectId));
      const { installed } = wire.payload;
      // With 12 planned and 4 installed, 13 is refused here, 4 is already satisfied and 5 is left
      // to `apply`.
      if (installed > kvz.plannedCassettes) throw new Refusal(422, 'VALIDATION_ERROR');
      // The planned count goes along unchanged, since only the installed one is taken from the
      // operation.
      const counts = { plannedCassettes: kvz.plannedCassettes, installedCassettes: installed };
      return {
        isSatisfied: kvz.installedCassettes === installed,
        apply: (change, version) => countKvzCassettes(project, kvz, change, { ...counts, version }),
      };
    }
    case 'KVZ_LABEL': {
      const kvz = found(project.kvz.get(objectId));
      const cableLabelInstalled = wire.payload.installed;
      return {
        isSatisfied: kvz.cableLabelInstalled === cableLabelInstalled,
        apply: (change, version) => setKvzLabel(project, kvz, change, { cableLabelInstalled, version }),
      };
    }
    case 'KVZ_LENGTH': {
      const kvz = found(project.kvz.get(objectId));
      const cableLength = wire.payload.length;
      return {
        isSatisfied: kvz.cableLength === cableLength,
        apply: (change, version) => setKvzLength(project, kvz, change, { cableLength, version }),
      };
    }
    case 'CABLE_MARKER': {
      // `objectId` names one end, not the cable, so the cable has to be found through its ends.
      const cable = found(
        [...project.cables.values()].find(({ ends }) => ends.some((end) => end.id === objectId)),
      );
      const end = found(cable.ends.find((candidate) => candidate.id === objectId));
      const { payload } = wire;
      // The drum is recorded on the cable, the other values on the end. Merged, they can be
      // compared with the payload in one go: a payload with only a `cableDrumId` is satisfied once
      // the cable has that drum, whatever the end's own values are.
      const current = { ...end, cableDrumId: cable.cableDrumId };
      return {
        isSatisfied: isContained(payload, current),
        apply: (change, version) => changeCableEnd(project, cable, end, change, { ...payload, version }),
      };
    }
    case 'MUFFE_CHECKLIST': {
      const muffe = found(project.muffen.get(objectId));
      const { code, completed } = wire.payload;
      return {
        isSatisfied: found(muffe.checklist.find((item) => item.code === code)).completed === completed,
        apply: (change, version) => tickMuffeItem(project, muffe, change, code, { completed, version }),
      };
    }
    case 'MUFFE_CASSETTES': {
      const muffe = found(project.muffen.get(objectId));
      const { installedCassettes } = wire.payload;
      return {
        isSatisfied: muffe.installedCassettes === installedCassettes,
        apply: (change, version) =>
          chooseMuffeCassettes(project, muffe, change, { installedCassettes, version }),
      };
    }
    case 'MUFFE_DIRECTION': {
      // `objectId` is the id of a direction, so this searches the `works` of each `Muffe` for its
      // owner.
      const muffe = found(
        [...project.muffen.values()].find(({ works }) =>
          works.some((direction) => direction.id === objectId),
        ),
      );
      const direction = found(muffe.works.find((candidate) => candidate.id === objectId));
      const { prepared } = wire.payload;
      return {
        isSatisfied: direction.prepared === prepared,
        apply: (change, version) => changeDirection(project, muffe, direction, change, { prepared, version }),
      };
    }
    case 'POP_INSTALLATION': {
      const pop = found(project.pops.get(objectId));
      const { completed } = wire.payload;
      return {
        isSatisfied: pop.installationCompleted === completed,
        apply: (change, version) => setPopInstallation(project, pop, change, { completed, version }),
      };
    }
    case 'SPLICE_START':
    case 'SPLICE_COMPLETE': {
      const { plan, assignment } = found(findAssignment(project, objectId));
      const { startedAt, completed } = assignment.progress;
      if (wire.operationType === 'SPLICE_START') {
        // A completed splice counts as started, so a start that arrives after the completion
        // succeeds and leaves the progress alone.
        return {
          isSatisfied: completed || startedAt !== null,
          apply: (change, version) => startSplice(project, plan, assignment, change, version),
        };
      }
      return {
        isSatisfied: completed,
        apply: (change, version) =>
          completeSplice(project, plan, assignment, change, { completed: true, version }),
      };
    }
    case 'COMMENT': {
      // Determined outside `apply`, so an unsuitable object type is refused while planning.
      const kind = workKind(wire.objectType);
      // A comment has no earlier value to compare with. The same text under two operation ids is
      // therefore added twice, while a repeat under one id is caught by `applyOperation`. No
      // version is passed on either.
      return {
        isSatisfied: false,
        apply: (change) => addComment(project, { kind, id: objectId }, change, wire.payload),
      };
    }
    // Throwing while planning means that `applyOperation` never records the id as applied, so
    // operations that depend on it stay refused as pending.
    case 'KVZ_READY':
      throw new Refusal(422, 'LEGACY_OPERATION_DEPRECATED');
    case 'PHOTO_UPLOAD':
    case 'PHOTO_DELETE':
      throw new Refusal(400, 'VALIDATION_ERROR');
  }
}

export function workKind(objectType: OperationWire['objectType']): WorkObjectKind {
  if (objectType === 'Kvz' || objectType === 'Muffe' || objectType === 'Pop') return objectType;
  throw new Refusal(400, 'VALIDATION_ERROR');
}

/** Work on a plan is only accepted if the plan in force is exactly the one that the crew used. */
function checkPlan(project: ProjectRecord, { plan: sent }: OperationWire): void {
  // Operations that name no plan skip the check.
  if (sent === undefined) return;
  const plan = project.plans.get(sent.id);
  // An unknown plan yields no status, so it is refused like a changed one. The same id isn't
  // enough: an approved plan whose signature differs from the one sent is refused too.
  const isCurrent = plan?.status === 'APPROVED' && planSignature(plan) === sent.signature;
  if (!isCurrent) throw new Refusal(409, 'OFFLINE_PLAN_CHANGED');
}

function isContained(part: object, whole: object): boolean {
  // Only the members of `part` count, and they are compared with `===`: `{ a: 1 }` is contained in
  // `{ a: 1, b: 2 }`, but `{ a: 2 }` and `{ c: 1 }` aren't. An empty `part` is contained in
  // anything.
  const values = new Map<string, unknown>(Object.entries(whole));
  return Object.entries(part).every(([name, value]) => values.get(name) === value);
}
