import type { Project } from '../../src/core/contracts/projects.ts';
import type { ProjectRecord } from '../records/project.ts';

export function projectView(project: ProjectRecord): Project {
  const { id, name, locality, description, status, createdAt, updatedAt, version } = project;
  return { id, name, locality, description, status, createdAt, updatedAt, version };
}
