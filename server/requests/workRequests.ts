/*
 * Lists a project's work with filters, order and summary, packs all of it for a device, and
 * assigns objects to people. Lists and packages start from the same listWork, so they describe the
 * same objects. Changes go through functions that get the project, the object and a change record,
 * after the handler has resolved what the path and the input name.
 */
import type { UserRef } from '../../src/core/contracts/fields.ts';
import { ChecklistItemInput } from '../../src/core/contracts/kvz.ts';
import { AssigneeInput } from '../../src/core/contracts/work.ts';
import { naturalCompare } from '../../src/core/display/naturalCompare.ts';
import { assignWork } from '../changes/assignWork.ts';
import { setPopInstallation } from '../changes/changePop.ts';
import { projectRequest, type SignedInCall } from '../http/request.ts';
import { found } from '../Refusal.ts';
import { matchesSearch } from '../views/matchesSearch.ts';
import { workPackage } from '../views/packageView.ts';
import { takePage } from '../views/takePage.ts';
import { listWork, type WorkItem, workSummary } from '../views/workView.ts';
import { workPointOf } from './workPointOf.ts';

/** The work in a project: its objects with their progress, a summary, and the people it is assigned to. */
export const workRequests = [
  projectRequest('GET /work', {}, ({ store, project, query }) => {
    // The whole work is kept for the summary, so its counts don't depend on the filters, while
    // total is the number of objects that pass them. Filtering also makes a new array, which
    // sortWork may then sort in place.
    const work = listWork(store, project);
    const filtered = sortWork(
      work.filter((item) => matches(item, query)),
      query.get('sort'),
    );
    const { items, total } = takePage(query, filtered);
    return { ...workSummary(store, project, work), objects: items.map(({ object }) => object), total };
  }),

  projectRequest('GET /work/remaining', {}, ({ store, project, user }) => {
    // No filter applies here, so completed objects are in the package as well.
    const objects = listWork(store, project).map(({ object }) => object);
    return { ...workPackage(store, project, user, objects), issuedAt: store.now() };
  }),

  projectRequest('GET /work/people', {}, listPeople),

  projectRequest('PATCH /work/:kind/:objectId/assignee', {}, (call) => {
    const { project, user, read, change } = call;
    const input = read(AssigneeInput);
    // Null takes the assignment away and needs no lookup. Any other id must be among the people of
    // the user's company who aren't blocked, otherwise the answer is a 404 and nothing is changed.
    if (input.assigneeId !== null) found(listPeople(call).find(({ id }) => id === input.assigneeId));
    // The role is set after the input is spread, so it comes from the signed-in user even if the
    // input had a field of that name.
    assignWork(project, workPointOf(call), change(), { ...input, isAdmin: user.role === 'ADMIN' });
    return {};
  }),

  projectRequest('PATCH /work/Pop/:popId/milestone', {}, ({ project, param, read, change }) => {
    const pop = found(project.pops.get(param('popId')));
    setPopInstallation(project, pop, change(), read(ChecklistItemInput));
    return {};
  }),
];

/** Lists everybody to whom work can be assigned. */
function listPeople({ store, user }: SignedInCall): UserRef[] {
  return [...store.records.users.values()]
    .filter(({ companyId, blocked }) => companyId === user.companyId && !blocked)
    .map(({ id, name }) => ({ id, name }))
    .sort((a, b) => naturalCompare(a.name, b.name));
}

/**
 * All conditions must hold. A parameter that is missing falls back to the object's own value and
 * so matches everything. The assignee "none" finds unassigned work, and remaining leaves out
 * completed objects only if it is exactly "true".
 */
function matches({ object }: WorkItem, query: URLSearchParams): boolean {
  const { kind, label, address = '', assignee, status } = object;
  const wantedAssignee = query.get('assignee');
  return (
    matchesSearch(query, label, address) &&
    (query.get('kind') ?? kind) === kind &&
    (query.get('status') ?? status) === status &&
    (wantedAssignee === null || wantedAssignee === (assignee?.id ?? 'none')) &&
    (query.get('remaining') !== 'true' || status !== 'COMPLETED')
  );
}

/** Sorts by progress or by time of change if requested. Otherwise the list stays sorted by kind and name. */
function sortWork(work: WorkItem[], order: string | null): WorkItem[] {
  if (order === 'progress') {
    // Highest progress first. An object without a percentage counts as -1 and so comes after those
    // at 0: 80, 0, null.
    return work.sort((a, b) => (b.progress.percent ?? -1) - (a.progress.percent ?? -1));
  }
  if (order !== 'updated') return work;
  return work.sort((a, b) => Date.parse(b.object.updatedAt ?? '') - Date.parse(a.object.updatedAt ?? ''));
}
