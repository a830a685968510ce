import { z } from 'zod';
import type { EntityKind } from '../../src/core/contracts/enumerations.ts';
import type { ObjectReference } from '../../src/core/contracts/history.ts';
import german from '../../src/translations/de.json' with { type: 'json' };
import { findDuct } from '../records/findPlace.ts';
import { findAssignment } from '../records/findPlan.ts';
import { findSuccessor } from '../records/findSuccessor.ts';
import type { CableRecord } from '../records/network.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { listObjects, nameCableWithRun } from './listObjects.ts';
import { planOwner } from './planRef.ts';

/** Refers to an object of any kind in a project. */
export interface RecordRef {
  readonly kind: EntityKind;
  readonly objectId: string;
}

const RemovedFromPlan = z.object({ before: z.object({ planId: z.string() }) });

type ShownRecord = Omit<ObjectReference, 'label'> & { readonly kind: EntityKind };

const recordsByKind = {
  Kvz: 'kvz',
  Schacht: 'schachts',
  Muffe: 'muffen',
  Pop: 'pops',
  MicroductBundle: 'bundles',
} as const;

/** Links to the record whose page shows the object. A cable that has left the network keeps its own name. */
export function objectReference(project: ProjectRecord, thing: RecordRef): ObjectReference {
  const nearest = findNearestRecord(project, thing) ?? { kind: 'Project', id: project.id };
  const former = findCableOf(project, project.cablesOutside, thing);
  return { ...nearest, label: former ? nameCableWithRun(project, former) : nameRecord(project, nearest) };
}

/**
 * The record whose page shows the object. A cable that has left the network is represented by the cable that
 * replaced it, or else by an object at its end.
 */
export function findNearestRecord(project: ProjectRecord, thing: RecordRef): ShownRecord | undefined {
  const former = findCableOf(project, project.cablesOutside, thing);
  if (former === undefined) return findShownRecord(project, thing);
  const successor = findSuccessor(project, former.id);
  return successor ? { kind: 'CableConnection', id: successor.id } : former.ends[0].point;
}

/** Most objects have their own page. Others are shown on the page of their cable, plan or bundle. */
export function findShownRecord(
  project: ProjectRecord,
  { kind, objectId: id }: RecordRef,
): ShownRecord | undefined {
  switch (kind) {
    case 'Project':
      return id === project.id ? { kind, id } : undefined;
    case 'Kvz':
    case 'Schacht':
    case 'Muffe':
    case 'Pop':
    case 'MicroductBundle':
      return project[recordsByKind[kind]].has(id) ? { kind, id } : undefined;
    case 'Evs': {
      const evs = project.evs.get(id);
      return evs && { kind, id, popId: evs.popId };
    }
    case 'CableConnection':
    case 'CableEnd':
    case 'CableTube': {
      const cable = findCableOf(project, project.cables, { kind, objectId: id });
      return cable && { kind: 'CableConnection', id: cable.id };
    }
    case 'Microduct': {
      const place = findDuct(project, id);
      return place && { kind, id, bundleId: place.bundle.id };
    }
    case 'SplicePlan':
      return showPlan(project.plans.get(id));
    case 'SpliceAssignment':
      return showPlan(findAssignment(project, id)?.plan ?? findFormerPlan(project, id));
    case 'SpliceReserve':
      return showPlan(
        [...project.plans.values()].find(({ reserves }) => reserves.some((reserve) => reserve.id === id)),
      );
    case 'SpliceProposal':
      return showPlan(project.plans.get(project.proposals.get(id)?.planId ?? ''));
    case 'CableContinuity':
      return undefined;
  }
}

/** The cable that the object is or belongs to. Undefined if it isn't in `cables`. */
function findCableOf(
  { tubes }: ProjectRecord,
  cables: ReadonlyMap<string, CableRecord>,
  { kind, objectId: id }: RecordRef,
): CableRecord | undefined {
  if (kind === 'CableConnection') return cables.get(id);
  if (kind === 'CableTube') return cables.get(tubes.get(id)?.cableId ?? '');
  if (kind !== 'CableEnd') return undefined;
  return [...cables.values()].find(({ ends }) => ends.some((end) => end.id === id));
}

/** Finds the plan of a removed splice in the history. */
function findFormerPlan({ plans, activity }: ProjectRecord, assignmentId: string): PlanRecord | undefined {
  for (const { objectId, changes } of activity) {
    const removed = objectId === assignmentId ? RemovedFromPlan.safeParse(changes).data : undefined;
    if (removed) return plans.get(removed.before.planId);
  }
  return undefined;
}

function showPlan(plan: PlanRecord | undefined): ShownRecord | undefined {
  return plan && { kind: 'SplicePlan', id: plan.id, ...planOwner(plan) };
}

function nameRecord(project: ProjectRecord, { kind, id }: ShownRecord): string {
  switch (kind) {
    case 'Kvz':
    case 'Schacht':
    case 'Muffe':
    case 'Pop':
    case 'Evs':
    case 'CableConnection':
    case 'Microduct':
      return listObjects(project, kind).find((listed) => listed.id === id)?.label ?? '';
    case 'MicroductBundle':
      return project.bundles.get(id)?.designation ?? '';
    case 'SplicePlan':
      return namePlan(project, project.plans.get(id));
    default:
      return project.name;
  }
}

function namePlan(project: ProjectRecord, plan: PlanRecord | undefined): string {
  if (plan === undefined) return '';
  const owner = nameRecord(project, { kind: plan.ownerKind, id: plan.ownerId });
  return `${owner} · ${german.editing.planRevision.replace('{{revision}}', String(plan.revision))}`;
}
