import { z } from 'zod';
import type { EntityKind } from '../../src/core/contracts/enumerations.ts';
import type { ObjectReference } from '../../src/core/contracts/history.ts';
import german from '../../src/translations/de.json' with { type: 'json' };
import { findDuct } from '../records/findPlace.ts';
import { findAssignment } from '../records/findPlan.ts';
import type { ActivityRecord } from '../records/notes.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { listObjects } from './listObjects.ts';
import { planOwner } from './planRef.ts';

/** Names a thing of any kind in a project. */
export type Thing = Pick<ActivityRecord, 'kind' | 'objectId'>;

/** What the history tells of a thing may still say where it was. */
type ToldThing = Thing & Partial<Pick<ActivityRecord, 'changes'>>;

const RemovedFromPlan = z.object({ before: z.object({ planId: z.string() }) });

type ShownRecord = Omit<ObjectReference, 'label'> & { readonly kind: EntityKind };

const recordsByKind = {
  Kvz: 'kvz',
  Schacht: 'schachts',
  Muffe: 'muffen',
  Pop: 'pops',
  CableConnection: 'cables',
  MicroductBundle: 'bundles',
} as const;

/** The record whose page shows a thing, as lists name it. What is gone is shown by its project. */
export function objectReference(project: ProjectRecord, thing: ToldThing): ObjectReference {
  const shown = findShownRecord(project, thing) ?? { kind: 'Project', id: project.id };
  return { ...shown, label: nameRecord(project, shown) };
}

/** A cable end's cable, a splice's plan; most things have a page of their own. */
export function findShownRecord(
  project: ProjectRecord,
  { kind, objectId: id, changes }: ToldThing,
): ShownRecord | undefined {
  switch (kind) {
    case 'Project':
      return id === project.id ? { kind, id } : undefined;
    case 'Kvz':
    case 'Schacht':
    case 'Muffe':
    case 'Pop':
    case 'CableConnection':
    case 'MicroductBundle':
      return project[recordsByKind[kind]].has(id) ? { kind, id } : undefined;
    case 'Evs': {
      const evs = project.evs.get(id);
      return evs && { kind, id, popId: evs.popId };
    }
    case 'CableEnd': {
      const cable = [...project.cables.values()].find(({ ends }) => ends.some((end) => end.id === id));
      return cable && { kind: 'CableConnection', id: cable.id };
    }
    case 'CableTube': {
      const cable = project.cables.get(project.tubes.get(id)?.cableId ?? '');
      return cable && { kind: 'CableConnection', id: cable.id };
    }
    case 'Microduct': {
      const place = findDuct(project, id);
      return place && { kind, id, bundleId: place.bundle.id };
    }
    case 'SplicePlan':
      return showPlan(project.plans.get(id));
    case 'SpliceAssignment': {
      const removed = RemovedFromPlan.safeParse(changes).data?.before;
      return showPlan(findAssignment(project, id)?.plan ?? project.plans.get(removed?.planId ?? ''));
    }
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
