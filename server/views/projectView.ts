/*
 * Copies the plain fields of a project record into a view and, separately, sums up the project's
 * cabinets. For the summary, the view of each cabinet and house distribution is built first, and
 * progress, completion and status are read from those views rather than from the records.
 */
import type { Project, ProjectSummary } from '../../src/core/contracts/projects.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import { kvzView } from './kvzView.ts';
import { muffeView } from './muffeView.ts';

export function projectView(project: ProjectRecord): Project {
  const { id, name, locality, description, status, createdAt, updatedAt, version } = project;
  return { id, name, locality, description, status, createdAt, updatedAt, version };
}

/** Covers cabinets and house distributions, like the list that is shown below these numbers. */
export function projectSummary(store: Store, project: ProjectRecord): ProjectSummary {
  const houseDistributions = [...project.muffen.values()].filter((muffe) => muffe.isHouseDistribution);
  const cabinets = [
    ...[...project.kvz.values()].map((kvz) => kvzView(store, project, kvz)),
    ...houseDistributions.map((muffe) => muffeView(store, project, muffe)),
  ];
  // The mean gives each cabinet the same weight: 100, 50 and 25 add up to 175, and 175 / 3 is
  // rounded to 58. Without cabinets the result is set to 0, since 0 / 0 would be NaN.
  const progress = cabinets.reduce((sum, { workProgress }) => sum + workProgress, 0);
  return {
    total: cabinets.length,
    completed: cabinets.filter(({ workCompleted }) => workCompleted).length,
    withIssues: cabinets.filter(({ status }) => status === 'COMPLETED_WITH_ISSUES').length,
    workProgress: cabinets.length === 0 ? 0 : Math.round(progress / cabinets.length),
  };
}
