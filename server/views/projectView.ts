import type { Project, ProjectSummary } from '../../src/core/contracts/projects.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import { kvzView } from './kvzView.ts';

export function projectView(project: ProjectRecord): Project {
  const { id, name, locality, description, status, createdAt, updatedAt, version } = project;
  return { id, name, locality, description, status, createdAt, updatedAt, version };
}

/** Of the cabinets alone. */
export function projectSummary(store: Store, project: ProjectRecord): ProjectSummary {
  const cabinets = [...project.kvz.values()].map((kvz) => kvzView(store, project, kvz));
  const progress = cabinets.reduce((sum, { workProgress }) => sum + workProgress, 0);
  return {
    total: cabinets.length,
    completed: cabinets.filter(({ workCompleted }) => workCompleted).length,
    withIssues: cabinets.filter(({ hasOpenIssues }) => hasOpenIssues).length,
    workProgress: cabinets.length === 0 ? 0 : Math.round(progress / cabinets.length),
  };
}
