import type { ConstructionStatus } from '../../src/core/contracts/enumerations.ts';
import type { WorkStatus } from '../../src/core/contracts/work.ts';
import { isTopologyFresh } from '../plans/isTopologyFresh.ts';
import { cablesAt } from '../records/cablesAt.ts';
import { findActivePlan } from '../records/findPlan.ts';
import type { WorkPoint } from '../records/findWorkObject.ts';
import type { KvzRecord, MuffeRecord, PopRecord } from '../records/network.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';

/** One kind of work at an object. All components have the same weight in percentages. */
export interface WorkComponent {
  readonly kind: 'INSTALLATION' | 'PREPARATION' | 'WELDING';
  readonly done: number;
  readonly total: number;
  readonly isStarted: boolean;
}

export interface ObjectProgress {
  readonly components: readonly WorkComponent[];
  /** Null if there is nothing to do. */
  readonly percent: number | null;
  readonly status: WorkStatus;
  /** Whether the plan covers all work at the object. */
  readonly planningComplete: boolean;
}

export function progressOf(project: ProjectRecord, { kind, id }: WorkPoint): ObjectProgress {
  const kvz = kind === 'Kvz' ? project.kvz.get(id) : undefined;
  const muffe = kind === 'Muffe' ? project.muffen.get(id) : undefined;
  const pop = kind === 'Pop' ? project.pops.get(id) : undefined;
  if (kvz !== undefined) return kvzProgress(project, kvz);
  if (muffe !== undefined) return muffeProgress(project, muffe);
  return pop === undefined ? summarize([], false) : popProgress(project, pop);
}

/** The mean over all components, in whole percent. Null if there is nothing to do. */
export function meanPercent(components: readonly WorkComponent[]): number | null {
  const counted = components.filter((component) => component.total > 0);
  if (counted.length === 0) return null;
  const sum = counted.reduce((shares, component) => shares + component.done / component.total, 0);
  return Math.round((100 * sum) / counted.length);
}

export function constructionStatus({ status }: ObjectProgress, hasOpenIssues: boolean): ConstructionStatus {
  if (status === 'COMPLETED') return hasOpenIssues ? 'COMPLETED_WITH_ISSUES' : 'COMPLETED';
  return status === 'NOT_STARTED' ? 'NOT_STARTED' : 'IN_PROGRESS';
}

/**
 * Whether splices to the cabinet may begin: all items of its checklist must be completed. As in its progress, the item
 * `CASSETTES` doesn't count if no cassettes are planned.
 */
export function isKvzReady({ checklist, plannedCassettes }: KvzRecord): boolean {
  return checklist.every(
    ({ code, completed }) => completed || (code === 'CASSETTES' && plannedCassettes === 0),
  );
}

function kvzProgress(project: ProjectRecord, kvz: KvzRecord): ObjectProgress {
  const others = kvz.checklist.filter((item) => item.code !== 'CASSETTES');
  const ticked = others.filter((item) => item.completed).length;
  // Installed cassettes count as a fraction of one item. The item is skipped if no cassettes are planned.
  const hasCassettes = kvz.plannedCassettes > 0;
  const share = hasCassettes ? kvz.installedCassettes / kvz.plannedCassettes : 0;
  const installation = component('INSTALLATION', ticked + share, others.length + (hasCassettes ? 1 : 0));
  const cables = cablesAt(project, kvz.id);
  const isPlanned = cables.length > 0 && cables.every((cable) => cable.rezizCount !== null);
  return { ...summarize([installation], true), planningComplete: isPlanned };
}

function muffeProgress(project: ProjectRecord, muffe: MuffeRecord): ObjectProgress {
  const ticked = muffe.checklist.filter((item) => item.completed).length;
  const hasCassettes = muffe.installedCassettes !== null;
  const installation = component('INSTALLATION', ticked + (hasCassettes ? 1 : 0), muffe.checklist.length + 1);
  if (muffe.isHouseDistribution) return summarize([installation], true);
  const prepared = muffe.works.filter((direction) => direction.prepared).length;
  const preparation = component('PREPARATION', prepared, muffe.works.length);
  const plan = findActivePlan(project, muffe.id);
  return summarize([installation, preparation, welding(project, plan)], isSettled(project, plan));
}

function popProgress(project: ProjectRecord, pop: PopRecord): ObjectProgress {
  const installation = component('INSTALLATION', pop.installationCompleted ? 1 : 0, 1);
  const plan = findActivePlan(project, pop.id);
  return summarize([installation, welding(project, plan)], isSettled(project, plan));
}

function isSettled(project: ProjectRecord, plan: PlanRecord | undefined): boolean {
  return plan !== undefined && isTopologyFresh(project, plan);
}

/** Splices are weighted by their number of fibres. */
function welding(project: ProjectRecord, plan: PlanRecord | undefined): WorkComponent {
  const assignments = plan?.assignments ?? [];
  const fibersOf = (counted: typeof assignments) =>
    counted.reduce((sum, { sourceTubeId }) => sum + (project.tubes.get(sourceTubeId)?.rezizCount ?? 0), 0);
  const completed = assignments.filter(({ progress }) => progress.completed);
  const isStarted = completed.length > 0 || assignments.some(({ progress }) => progress.startedAt !== null);
  return component('WELDING', fibersOf(completed), fibersOf(assignments), isStarted);
}

function component(
  kind: WorkComponent['kind'],
  done: number,
  total: number,
  isStarted = done > 0,
): WorkComponent {
  return { kind, done, total, isStarted };
}

/** Work is never complete while its planning is incomplete. */
function summarize(components: readonly WorkComponent[], planningComplete: boolean): ObjectProgress {
  const isDone = planningComplete && components.every(({ done, total }) => done >= total);
  const isStarted = components.some((counted) => counted.isStarted);
  const openStatus = isStarted ? 'ACTIVE' : 'NOT_STARTED';
  return {
    components,
    percent: meanPercent(components),
    status: isDone && isStarted ? 'COMPLETED' : openStatus,
    planningComplete,
  };
}
