/*
 * Lists the splices of approved plans as tasks, records their start and completion, and lists EVS
 * and confirms their occupancy. The lists filter first and cut the page last, so a search covers
 * more than the page shown. Requests that change a splice get it together with its plan from
 * spliceOf and pass both on to the function that makes the change.
 */
import { VersionInput } from '../../src/core/contracts/fields.ts';
import { OccupancyInput } from '../../src/core/contracts/planning.ts';
import { SpliceProgressInput } from '../../src/core/contracts/splicePlans.ts';
import type { SpliceTask } from '../../src/core/contracts/spliceTasks.ts';
import { addComment } from '../changes/addComment.ts';
import { confirmOccupancy } from '../changes/changeEvs.ts';
import { completeSplice, startSplice } from '../changes/changeSplice.ts';
import { type ProjectCall, projectRequest } from '../http/request.ts';
import { found } from '../Refusal.ts';
import { findAssignment } from '../records/findPlan.ts';
import { nameCable } from '../records/nameCable.ts';
import { matchesSearch } from '../views/matchesSearch.ts';
import { planningEvsView } from '../views/planningEvsView.ts';
import { pageOfViews, takePage } from '../views/takePage.ts';
import { taskView } from '../views/taskView.ts';

/** The splices of approved plans, and their progress. */
export const spliceRequests = [
  projectRequest('GET /planning/tasks', {}, ({ project, query }) => {
    // Drafts and superseded plans are left out, so their copies of a splice don't show up as
    // tasks.
    const plans = [...project.plans.values()].filter(({ status }) => status === 'APPROVED');
    const tasks = plans
      .flatMap((plan) => plan.assignments.map((splice) => taskView(project, plan, splice)))
      .filter((task) => matchesSearch(query, ...namesOf(task)));
    // Both counts cover every task that matches the search, not just those on the page. A
    // completed splice isn't also counted as started: with five tasks, two completed and one of
    // the others begun, completed is 2 and started is 1.
    return {
      ...takePage(query, tasks),
      completed: tasks.filter(({ progress }) => progress.completed).length,
      started: tasks.filter(({ progress }) => progress.startedAt !== null && !progress.completed).length,
    };
  }),

  projectRequest('POST /planning/tasks/:assignmentId/start', {}, (call) => {
    const { plan, assignment } = spliceOf(call);
    startSplice(call.project, plan, assignment, call.change(), call.read(VersionInput).version);
    return {};
  }),

  projectRequest('PATCH /splice-assignments/:assignmentId/progress', {}, (call) => {
    const { project, read } = call;
    const { plan, assignment } = spliceOf(call);
    const { comment: text, ...input } = read(SpliceProgressInput);
    // The completion and the comment share this one change. The comment comes second, so if
    // completeSplice throws, no comment is added.
    const change = call.change();
    completeSplice(project, plan, assignment, change, input);
    if (text !== undefined) {
      const owner = { kind: plan.ownerKind, id: plan.ownerId };
      addComment(project, owner, change, { text, assignmentId: assignment.id });
    }
    return {};
  }),

  projectRequest('GET /planning/evs', {}, ({ project, query }) => {
    // Without a popId in the query, each EVS is compared with its own popId, so all of them pass.
    // The spread makes a new array, which can be sorted without touching the project's map.
    const units = [...project.evs.values()]
      .filter(({ number }) => matchesSearch(query, String(number)))
      .filter(({ popId }) => (query.get('popId') ?? popId) === popId)
      .sort((a, b) => a.number - b.number);
    return pageOfViews(query, units, (evs) => planningEvsView(project, evs));
  }),

  projectRequest('POST /planning/evs/:evsId/confirm-occupancy', { adminOnly: true }, (call) => {
    const { project, param, read, change } = call;
    const evs = found(project.evs.get(param('evsId')));
    confirmOccupancy(project, evs, change(), read(OccupancyInput));
    return planningEvsView(project, evs);
  }),
];

/** The names by which a splice can be found. */
function namesOf({ plan: { muffe, pop }, sourceTube, targetTube, evs }: SpliceTask): string[] {
  // A tube, muffe, pop or EVS that is absent gives null or undefined here, and the filter below
  // drops it, so the search gets only strings. An EVS with number 7 is found as "EVS 7".
  const cables = [sourceTube, targetTube].map((tube) => tube && nameCable(tube.connection));
  const owner = [muffe?.schacht.number, muffe?.designation, muffe?.schacht.address, pop?.designation];
  return [...cables, ...owner, evs && `EVS ${evs.number}`].filter((name) => name != null);
}

/**
 * The assignment's id is enough to find the splice; the plan that it belongs to comes with the
 * result.
 */
function spliceOf({ project, param }: ProjectCall) {
  return found(findAssignment(project, param('assignmentId')));
}
