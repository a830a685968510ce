/*
 * Builds the work list of a project and the figures derived from it. listWork turns each cabinet,
 * closure and POP into a WorkItem, and the summary and counts are calculated from such items
 * instead of from the records. The list therefore has to be built first, and passed in unfiltered
 * if the figures are to cover the whole project. Activity and comments are read directly from the
 * project.
 */
import type { WorkActivity, WorkComment, WorkObject, WorkSummary } from '../../src/core/contracts/work.ts';
import { naturalCompare } from '../../src/core/display/naturalCompare.ts';
import { isTopologyFresh } from '../plans/isTopologyFresh.ts';
import { found } from '../Refusal.ts';
import { cablesEverAt } from '../records/cablesAt.ts';
import { findActivePlan } from '../records/findPlan.ts';
import { findWorkObject, type WorkPoint } from '../records/findWorkObject.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import { describePoint } from './describePoint.ts';
import { userRef } from './people.ts';
import { meanPercent, type ObjectProgress, progressOf } from './progressOf.ts';
import { spliceViews } from './spliceViews.ts';

/**
 * Limits both the activity and the comments in the summary.
 */
const latest = 20;

/** A project's cabinets, closures and POPs with their progress. Each kind is sorted by label. */
export function listWork(store: Store, project: ProjectRecord): WorkItem[] {
  // The order of these lines is the order of the kinds in the result. Sorting happens within each
  // kind, so a POP never comes before a cabinet.
  const points: WorkPoint[][] = [
    [...project.kvz.keys()].map((id) => ({ kind: 'Kvz', id })),
    [...project.muffen.keys()].map((id) => ({ kind: 'Muffe', id })),
    [...project.pops.keys()].map((id) => ({ kind: 'Pop', id })),
  ];
  return points.flatMap((ofKind) =>
    ofKind
      .map((point) => workItem(store, project, point))
      .sort((a, b) => naturalCompare(a.object.label, b.object.label)),
  );
}

/**
 * Pairs the object as it's sent out with the progress it was made from. The counts need both,
 * because the components in object no longer have isStarted.
 */
export interface WorkItem {
  readonly object: WorkObject;
  readonly progress: ObjectProgress;
}

/** The progress of the whole project, regardless of the filters of the object list. */
export function workSummary(
  store: Store,
  project: ProjectRecord,
  work: readonly WorkItem[],
): Omit<WorkSummary, 'objects' | 'total'> {
  return {
    overall: overallProgress(work),
    updatedAt: store.now(),
    counts: countBy(work, ({ object }) => object.status),
    objectCounts: {
      Kvz: countsOf(work.filter(({ object }) => object.kind === 'Kvz')),
      Muffe: countsOf(work.filter(({ object }) => object.kind === 'Muffe')),
      Pop: countsOf(work.filter(({ object }) => object.kind === 'Pop')),
    },
    weldCounts: { total: work.reduce((sum, { object }) => sum + (object.assignments?.length ?? 0), 0) },
    activity: activityView(store, project),
    comments: commentViews(store, project).slice(0, latest),
  };
}

/**
 * The percentage is taken over the components of all objects together, not over the percentages of
 * the objects. Planning of an empty list counts as incomplete; the length has to be checked
 * because every returns true for an empty array.
 */
export function overallProgress(work: readonly WorkItem[]) {
  return {
    percent: meanPercent(work.flatMap(({ progress }) => progress.components)),
    planningComplete: work.length > 0 && work.every(({ progress }) => progress.planningComplete),
  };
}

/** The latest changes to the project, newest first. */
export function activityView(store: Store, project: ProjectRecord): WorkActivity[] {
  // New entries are expected at the end of the list. slice makes a copy, so reverse doesn't turn
  // around the stored activity.
  return project.activity
    .slice(-latest)
    .reverse()
    .map(({ id, action, createdAt, actorId }) => ({ id, action, createdAt, actor: userRef(store, actorId) }));
}

/** Newest first. */
export function commentViews(store: Store, project: ProjectRecord): (WorkComment & { objectId: string })[] {
  // A map keeps the order of insertion, so reversing it puts the comment added last first. The
  // list isn't shortened here; workSummary does that.
  return [...project.comments.values()].reverse().map(({ id, objectId, text, createdAt, authorId }) => ({
    id,
    objectId,
    text,
    createdAt,
    author: userRef(store, authorId),
  }));
}

/**
 * Collects everything about one object. The record supplies the assignee and versions, progressOf
 * the status and components, and describePoint the label and location.
 */
function workItem(store: Store, project: ProjectRecord, point: WorkPoint): WorkItem {
  const { kind, id } = point;
  const record = found(findWorkObject(project, point));
  const progress = progressOf(project, point);
  const { label, address, latitude, longitude } = describePoint(project, point);
  // Needed only to tell whether cables have changed since the plan. Without an active plan there
  // is nothing to review.
  const plan = findActivePlan(project, id);
  const object: WorkObject = {
    id,
    kind,
    label,
    address,
    latitude,
    longitude,
    status: progress.status,
    progress: { percent: progress.percent, planningComplete: progress.planningComplete },
    planNeedsReview: plan !== undefined && !isTopologyFresh(project, plan),
    assignee: userRef(store, record.assigneeId),
    assignmentVersion: record.assignmentVersion,
    components: progress.components.map(({ kind, done, total }) => ({ kind, done, total })),
    installationComplete: isInstalled(progress),
    assignments: kind === 'Kvz' ? [] : spliceViews(store, project, id),
    updatedAt: latestOf([record, ...cablesEverAt(project, id)]),
    ...ownFields(project, point),
  };
  return { object, progress };
}

/** Fields that only one kind of object has. */
function ownFields(project: ProjectRecord, { id }: WorkPoint): Partial<WorkObject> {
  // The id alone decides which fields are added; the kind isn't consulted. Cabinets are checked
  // first, then closures, and what remains is treated as a POP.
  const kvz = project.kvz.get(id);
  const muffe = project.muffen.get(id);
  const pop = project.pops.get(id);
  if (kvz !== undefined) {
    return { plannedCassettes: kvz.plannedCassettes, installedCassettes: kvz.installedCassettes };
  }
  if (muffe !== undefined) {
    const { isHouseDistribution, houseDrops } = muffe;
    return { isHouseDistribution, houseDropDocumentation: [...houseDrops] };
  }
  return { installationVersion: pop?.installationVersion ?? 0 };
}

/** The time of the latest change of an object or its cables. A cable's change concerns the objects at both ends. */
function latestOf(records: readonly { readonly updatedAt: string }[]): string {
  // The times are compared as text, so they must share one format in which the order of the text
  // is the order in time.
  const times = records.map(({ updatedAt }) => updatedAt).sort();
  return times.at(-1) ?? '';
}

function countsOf(work: readonly WorkItem[]) {
  const count = (matches: (item: WorkItem) => boolean) => work.filter(matches).length;
  // Apart from total, these numbers aren't exclusive groups. A completed object whose installation
  // is also done is counted under both, so the numbers can add up to more than the total.
  return {
    total: work.length,
    notStarted: count(({ object }) => object.status === 'NOT_STARTED'),
    installationComplete: count(({ progress }) => isInstalled(progress)),
    ready: count(({ progress }) => isPrepared(progress)),
    weldingActive: count(({ progress }) => isBeingSpliced(progress)),
    completed: count(({ object }) => object.status === 'COMPLETED'),
  };
}

function countBy(work: readonly WorkItem[], group: (item: WorkItem) => string): Record<string, number> {
  // Starting at 0 makes these statuses appear in the result even if no object has them.
  const counts: Record<string, number> = {
    NOT_STARTED: 0,
    ACTIVE: 0,
    COMPLETED: 0,
    BLOCKED: 0,
    NEEDS_REVIEW: 0,
  };
  // A status that isn't listed above gets its own entry, starting from 0.
  for (const item of work) counts[group(item)] = (counts[group(item)] ?? 0) + 1;
  return counts;
}

function isInstalled({ components }: ObjectProgress): boolean {
  // Other kinds of components are ignored. An object without an INSTALLATION component therefore
  // counts as installed.
  return components.every(({ kind, done, total }) => kind !== 'INSTALLATION' || done >= total);
}

/** Whether everything but splicing is done. */
function isPrepared({ components }: ObjectProgress): boolean {
  return components.every(({ kind, done, total }) => kind === 'WELDING' || done >= total);
}

function isBeingSpliced({ components }: ObjectProgress): boolean {
  // Splicing has to be started but unfinished: 3 of 12 with isStarted set counts, 12 of 12
  // doesn't. One such component is enough.
  return components.some(
    ({ kind, done, total, isStarted }) => kind === 'WELDING' && isStarted && done < total,
  );
}
