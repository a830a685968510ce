/*
 * Lists, creates, shows and changes projects. The routes for the list and for a new project start
 * from the signed-in user and the company, while the others receive the project that their path
 * belongs to. Which projects a user finds in the list is decided by listProjects alone.
 */
import { ProjectCreateInput, ProjectUpdateInput } from '../../src/core/contracts/projects.ts';
import { naturalCompare } from '../../src/core/display/naturalCompare.ts';
import { changeProject } from '../changes/changeProject.ts';
import { createProject } from '../changes/createProject.ts';
import { projectRequest, request } from '../http/request.ts';
import type { UserRecord } from '../records/people.ts';
import type { ProjectRecord } from '../records/project.ts';
import type { Store } from '../Store.ts';
import { projectSummary, projectView } from '../views/projectView.ts';
import { pageOfViews } from '../views/takePage.ts';

export const projectRequests = [
  request('GET /projects', {}, ({ store, user, query }) => {
    return pageOfViews(query, listProjects(store, user), projectView);
  }),

  request('POST /projects', { adminOnly: true, once: true }, ({ store, user, read, change }) => {
    // The requestId only serves to recognize a repeated request, so it is removed before the input
    // becomes a project.
    const { requestId: _, ...input } = read(ProjectCreateInput);
    return projectView(createProject(store.records, change(), user.companyId, input));
  }),

  projectRequest('GET /', {}, ({ project }) => projectView(project)),

  projectRequest('PATCH /', { adminOnly: true }, ({ project, read, change }) => {
    // The change is made in the project record itself, so the view must be created after it.
    changeProject(project, change(), read(ProjectUpdateInput));
    return projectView(project);
  }),

  projectRequest('GET /summary', {}, ({ store, project }) => projectSummary(store, project)),

  projectRequest('GET /import-warnings', { adminOnly: true }, ({ project, query }) => {
    // Without a kvzNumber, all warnings are returned. Otherwise the objectKey must be equal to it,
    // so a part of a number finds nothing.
    const number = query.get('kvzNumber');
    const warnings = project.importWarnings.filter(
      ({ objectKey }) => number === null || objectKey === number,
    );
    return { warnings };
  }),
];

/** The projects that a user can open, sorted by name. */
function listProjects(store: Store, user: UserRecord): ProjectRecord[] {
  // Deleted projects stay in the records with a deletedAt, and a project lists the users whose
  // access was withdrawn. Both have to be filtered out here, or they would appear in the list.
  return [...store.records.projects.values()]
    .filter((project) => project.companyId === user.companyId && project.deletedAt === null)
    .filter((project) => !project.withdrawnUserIds.includes(user.id))
    .sort((a, b) => naturalCompare(a.name, b.name));
}
