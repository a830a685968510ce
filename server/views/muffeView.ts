/*
 * Builds the views of a closure, its manhole and the cable directions worked on in it. Two sources
 * of facts are merged: a cable with a known rezizCount supplies length, label and markers itself,
 * while for other cables the values noted on the direction count. In the same way, splicing
 * follows the active plan if it includes the cable, and otherwise the older flag on the direction.
 * issuesOf applies the first of these rules both for the closure's status and for the list of each
 * direction.
 */
import type { ConnectionType } from '../../src/core/contracts/enumerations.ts';
import type { CableWorkIssue, MuffeCableWork, MuffeDetail } from '../../src/core/contracts/muffe.ts';
import type { Schacht } from '../../src/core/contracts/schacht.ts';
import { found } from '../Refusal.ts';
import { findActivePlan, splicesOf } from '../records/findPlan.ts';
import type { CableRecord, DirectionRecord, MuffeRecord, SchachtRecord } from '../records/network.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import { cableView, measureCable } from './cableView.ts';
import { describePoint } from './describePoint.ts';
import { userRef } from './people.ts';
import { constructionStatus, progressOf } from './progressOf.ts';
import { stableId } from './stableId.ts';

export function muffeView(store: Store, project: ProjectRecord, muffe: MuffeRecord): MuffeDetail {
  const progress = progressOf(project, { kind: 'Muffe', id: muffe.id });
  const plan = findActivePlan(project, muffe.id);
  // These are the plans of any status, unlike the active plan above. They decide whether a draft
  // is pending and whether splicing is documented in detail.
  const plans = [...project.plans.values()].filter((candidate) => candidate.ownerId === muffe.id);
  // For a physical cable the issues of both ends count, so a missing marker at the far end also
  // leaves this closure with open issues.
  const hasOpenIssues = muffe.works.some((direction) =>
    issuesOf(found(project.cables.get(direction.cableId)), direction).some((issue) => issue.active),
  );
  const required = plan?.assignments.length ?? 0;
  const completed = plan?.assignments.filter((assignment) => assignment.progress.completed).length ?? 0;
  // Splicing is complete only if there is an active plan. Without one both counts are 0 and would
  // compare as equal, hence the extra check. With 3 assignments of which 2 are completed it is
  // false.
  return {
    id: muffe.id,
    projectId: project.id,
    schachtId: muffe.schachtId,
    designation: muffe.designation,
    version: muffe.version,
    status: constructionStatus(progress, hasOpenIssues),
    workCompleted: progress.status === 'COMPLETED',
    workProgress: progress.percent ?? 0,
    hasOpenIssues,
    connectionsConfirmed: muffe.connectionsConfirmed,
    confirmationVersion: muffe.confirmationVersion,
    confirmedAt: muffe.confirmedAt,
    confirmedBy: userRef(store, muffe.confirmedById),
    createdAt: muffe.createdAt,
    updatedAt: muffe.updatedAt,
    schacht: schachtView(project, found(project.schachts.get(muffe.schachtId))),
    workCount: muffe.works.length,
    activeSplicePlanId: plan?.id ?? null,
    spliceRequired: required,
    spliceCompleted: completed,
    spliceComplete: plan !== undefined && completed === required,
    splicePlanPending: plans.some((candidate) => candidate.status === 'DRAFT'),
    detailedSplicing: plans.length > 0,
    isHouseDistribution: muffe.isHouseDistribution,
    houseDropDocumentation: [...muffe.houseDrops],
    installedCassettes: muffe.installedCassettes,
    cassettesVersion: muffe.cassettesVersion,
    checklist: muffe.checklist.map(({ updatedById, ...item }) => ({
      ...item,
      updatedBy: userRef(store, updatedById),
    })),
  };
}

/**
 * The number of closures is counted from the project on each call, so it can't drift from the
 * records.
 */
export function schachtView(project: ProjectRecord, schacht: SchachtRecord): Schacht {
  const muffen = [...project.muffen.values()].filter((muffe) => muffe.schachtId === schacht.id);
  return { ...schacht, projectId: project.id, muffeCount: muffen.length };
}

/**
 * The closure must be at one end of the direction's cable, because everything local is read from
 * the end that sidesOf assigns to it.
 */
export function directionView(
  store: Store,
  project: ProjectRecord,
  muffe: MuffeRecord,
  direction: DirectionRecord,
): MuffeCableWork {
  const cable = found(project.cables.get(direction.cableId));
  // A null rezizCount means that the construction of the cable isn't known. Then physicalCable is
  // null, and length and label come from the direction.
  const isPhysical = cable.rezizCount !== null;
  const { local, target } = sidesOf(cable, muffe.id);
  const plan = findActivePlan(project, muffe.id);
  // An active plan alone isn't enough: a cable that it doesn't include keeps the legacy flag as
  // its source.
  const isPlanned = plan?.cables.some((planned) => planned.cableId === cable.id) ?? false;
  const { id, type, label, address } = describePoint(project, target.point);
  // A planned cable is spliced once all its splices in the plan are completed. That also holds if
  // the plan has no splices for it, since every is true for an empty list. The legacy length and
  // flag are passed along in either case.
  return {
    id: direction.id,
    muffeId: muffe.id,
    connectionId: cable.id,
    projectId: project.id,
    prepared: direction.prepared,
    spliced:
      plan && isPlanned
        ? splicesOf(plan, cable).every(({ progress }) => progress.completed)
        : direction.legacySpliced,
    legacySpliced: direction.legacySpliced,
    splicingSource: isPlanned ? 'PLAN' : 'LEGACY',
    physicalCable: isPhysical ? cableView(store, project, cable) : null,
    localEndSide: local.side,
    legacyCableLength: direction.cableLength,
    cableLength: isPhysical ? measureCable(cable) : direction.cableLength,
    cableLabelInstalled: isPhysical ? local.physicalLabelInstalled : direction.cableLabelInstalled,
    mikrorohrverband: direction.mikrorohrverband,
    bd: direction.bd,
    technicalNotes: direction.technicalNotes,
    version: direction.version,
    createdAt: direction.createdAt,
    updatedAt: direction.updatedAt,
    updatedBy: userRef(store, direction.updatedById),
    connection: {
      id: cable.id,
      type: connectionType(cable),
      lineIdentifier: cable.lineIdentifier,
      version: cable.version,
    },
    target: { id, type, label, address },
    issues: issuesOf(cable, direction),
  };
}

function issuesOf(cable: CableRecord, direction: DirectionRecord): CableWorkIssue[] {
  // The side is part of the id, so the same code at ends A and B gives two different issues. If no
  // side is given, the field is left out instead of being undefined.
  const issue = (code: CableWorkIssue['code'], active: boolean, side?: 'A' | 'B'): CableWorkIssue => ({
    id: stableId(direction.id, code, side ?? ''),
    code,
    active,
    ...(side && { side }),
  });
  // The direction has one length and one label for the whole cable, so these issues have no side.
  if (cable.rezizCount === null) {
    return [
      issue('CABLE_LENGTH_MISSING', direction.cableLength === null),
      issue('CABLE_LABEL_MISSING', !direction.cableLabelInstalled),
    ];
  }
  // Each end yields three issues, so a cable gives six, active or not. A marker reported as wrong
  // is still set, so it raises CABLE_MARKER_ERROR and not CABLE_LENGTH_MISSING.
  return cable.ends.flatMap((end) => [
    issue('CABLE_LENGTH_MISSING', end.marker === null, end.side),
    issue('CABLE_LABEL_MISSING', !end.physicalLabelInstalled, end.side),
    issue('CABLE_MARKER_ERROR', end.markerIssue !== null, end.side),
  ]);
}

/**
 * Only end A is compared. If it isn't at the closure, end B is taken as the local one without a
 * check.
 */
function sidesOf({ ends: [a, b] }: CableRecord, muffeId: string) {
  return a.point.id === muffeId ? { local: a, target: b } : { local: b, target: a };
}

/**
 * Sorting makes the result independent of which end is A: Pop and Muffe in either order become
 * "Muffe,Pop". The strings compared below must therefore have their kinds in alphabetical order.
 */
export function connectionType(cable: CableRecord): ConnectionType {
  const kinds = cable.ends
    .map((end) => end.point.kind)
    .sort()
    .join();
  if (kinds === 'Kvz,Muffe') return 'MUFFE_TO_KVZ';
  if (kinds === 'Muffe,Pop') return 'MUFFE_TO_POP';
  if (kinds === 'Kvz,Pop') return 'POP_TO_KVZ';
  return kinds === 'Kvz,Kvz' ? 'KVZ_TO_KVZ' : 'MUFFE_TO_MUFFE';
}
