/*
 * Maps the HTTP requests on splice plans to the functions that read or change a plan. Both owner
 * kinds get one shared set of requests, and the plan lookup refuses a plan whose kind doesn't fit
 * the path. Nearly all writes on an existing plan pass through changedPlan, which finds the plan,
 * runs the write and then builds the answer from the same record. Adding splices is kept out of
 * the shared set, because Muffen and POPs send different bodies for it.
 */
import { VersionInput } from '../../src/core/contracts/fields.ts';
import { KvzReadyInput, PlanCableInput, PlanWithdrawInput } from '../../src/core/contracts/planning.ts';
import {
  AssignmentBatchInput,
  PlanApprovalInput,
  ReserveInput,
  SplicePlanCreateInput,
  SplicePlanUpdateInput,
} from '../../src/core/contracts/splicePlans.ts';
import { addSplices } from '../changes/addSplices.ts';
import { approveDraft } from '../changes/approveDraft.ts';
import {
  createDraft,
  describeDraft,
  excludeCable,
  includeCable,
  releaseReserve,
  reserveTubes,
} from '../changes/changeDraft.ts';
import { editDraft } from '../changes/editDraft.ts';
import { validateDraft } from '../changes/validateDraft.ts';
import { withdrawPlan } from '../changes/withdrawPlan.ts';
import { type ProjectCall, projectRequest, type RequestDefinition } from '../http/request.ts';
import { networkFor } from '../plans/networkFor.ts';
import { found } from '../Refusal.ts';
import { findCable } from '../records/findCable.ts';
import { findAssignment, findPosition } from '../records/findPlan.ts';
import type { AssignmentRecord, PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { assignmentView } from '../views/assignmentView.ts';
import { nameTubeWithCable } from '../views/listObjects.ts';
import { matchesSearch } from '../views/matchesSearch.ts';
import { planningContextView } from '../views/planningContextView.ts';
import { planView } from '../views/planView.ts';
import { pageOfViews, takePage } from '../views/takePage.ts';
import { plannedTubeViews } from '../views/tubeView.ts';

/** Muffen and POPs have the same plan requests, but under different paths. */
const planKinds = [
  { ownerKind: 'Muffe', owners: 'muffen', plans: 'splice-plans' },
  { ownerKind: 'Pop', owners: 'pops', plans: 'pop-splice-plans' },
] as const;

/** For bodies with many tubes. */
const batchRules = { adminOnly: true, maxBytes: 1024 * 1024 } as const;

/** The splice plans of Muffen and POPs: revisions, drafts, validation and approval. */
export const planRequests: readonly RequestDefinition[] = [
  ...planKinds.flatMap(requestsOfKind),

  projectRequest('POST /splice-plans/:planId/assignments', batchRules, (call) =>
    changedPlan(call, 'Muffe', (plan) => {
      // The body calls the splices `pairs` while addSplices expects `places`; the remaining fields
      // are passed on as they were read.
      const { pairs: places, ...batch } = call.read(AssignmentBatchInput);
      addSplices(call.project, plan, call.change(), { ...batch, places });
    }),
  ),

  projectRequest('GET /planning/context/:planId', {}, ({ project, param }) =>
    planningContextView(project, found(project.plans.get(param('planId')))),
  ),

  projectRequest('PATCH /work/dependencies/:assignmentId', { adminOnly: true }, (call) => {
    // The path names no plan, so the plan comes from the lookup of the assignment. No owner kind
    // is checked here, unlike in findPlan.
    const { store, project, param, read } = call;
    const { plan, assignment } = found(findAssignment(project, param('assignmentId')));
    const { version, requiresKvzReady } = read(KvzReadyInput);
    // The flag is set inside the callback, which leaves it to editDraft whether and when the
    // change runs. Set outside, it would be written even if editDraft refused.
    editDraft(plan, call.change(), version, () => {
      assignment.requiresKvzReady = requiresKvzReady;
    });
    return planView(store, project, plan);
  }),
];

/**
 * Builds the paths from the owner kind and binds that kind into the helpers below. For a Pop this
 * gives `/pops/:ownerId/splice-plans` for its revisions, but `/pop-splice-plans/:planId` for a
 * single plan.
 */
function requestsOfKind({ ownerKind, owners, plans }: (typeof planKinds)[number]): RequestDefinition[] {
  const planOf = (call: ProjectCall) => findPlan(call, ownerKind);
  const changed = (call: ProjectCall, write: (plan: PlanRecord) => void) =>
    changedPlan(call, ownerKind, write);
  const ownerOf = ({ project, param }: ProjectCall) =>
    found((ownerKind === 'Pop' ? project.pops : project.muffen).get(param('ownerId')));
  return [
    projectRequest(`GET /${owners}/:ownerId/splice-plans`, {}, (call) => {
      const { project, query } = call;
      const owner = ownerOf(call);
      // The spread makes a new array, so sorting leaves the order of the project's map alone. The
      // highest revision comes first: 3, 2, 1.
      const revisions = [...project.plans.values()]
        .filter(({ ownerId }) => ownerId === owner.id)
        .sort((a, b) => b.revision - a.revision);
      return pageOfViews(query, revisions, ({ id, revision, status }) => {
        return { id, revision, status, active: status === 'APPROVED' };
      });
    }),

    projectRequest(`POST /${owners}/:ownerId/splice-plans`, { adminOnly: true }, (call) => {
      const { store, project, read, change } = call;
      // The id is taken from the record that was found, so an unknown owner ends the request
      // before the body is read and a draft is created.
      const owner = { ownerKind, ownerId: ownerOf(call).id };
      const { note } = read(SplicePlanCreateInput);
      return planView(store, project, createDraft(project, change(), owner, note));
    }),

    projectRequest(`GET /${plans}/:planId`, {}, (call) => planView(call.store, call.project, planOf(call))),

    projectRequest(`PATCH /${plans}/:planId`, { adminOnly: true }, (call) =>
      changed(call, (plan) =>
        describeDraft(call.project, plan, call.change(), call.read(SplicePlanUpdateInput)),
      ),
    ),

    projectRequest(`PUT /${plans}/:planId/cables/:cableId`, { adminOnly: true }, (call) =>
      changed(call, (plan) =>
        includeCable(call.project, plan, call.change(), call.param('cableId'), call.read(PlanCableInput)),
      ),
    ),

    projectRequest(`DELETE /${plans}/:planId/cables/:cableId`, { adminOnly: true }, (call) =>
      changed(call, (plan) => {
        // This DELETE needs a body: the version the client last saw is read from it and handed on
        // with the change.
        const { version } = call.read(VersionInput);
        excludeCable(call.project, plan, call.change(), call.param('cableId'), version);
      }),
    ),

    projectRequest(`GET /${plans}/:planId/tubes`, {}, (call) => {
      const { project, query } = call;
      const plan = planOf(call);
      // Without `connectionId` no cable matches and the page is empty, as `query.get` then gives
      // null. Without `state`, each allocation is compared with itself and so passes. An empty
      // `state=` counts as given and is compared as it stands.
      const tubes = plan.cables
        .filter(({ cableId }) => cableId === query.get('connectionId'))
        .flatMap(({ cableId }) => plannedTubeViews(project, plan, found(findCable(project, cableId))))
        .filter(({ allocation }) => (query.get('state') ?? allocation) === allocation);
      return takePage(query, tubes);
    }),

    projectRequest(`GET /${plans}/:planId/assignments`, {}, (call) => {
      const { store, query } = call;
      const plan = planOf(call);
      // The search texts and the views below both use this network rather than the project, so
      // both resolve the tubes of a splice in the same place.
      const network = networkFor(call.project, plan);
      // Only the exact value `true` hides completed splices. Both filters run before paging, so
      // the page is taken from the matches and not from all splices of the plan.
      const splices = plan.assignments
        .filter(({ progress }) => query.get('remaining') !== 'true' || !progress.completed)
        .filter((splice) => matchesSearch(query, ...textsOf(network, splice)));
      const page = pageOfViews(query, splices, (splice) => assignmentView(store, network, plan, splice));
      // The items are splices, so the plan's version is added beside them. Writes on the plan,
      // such as removing a reserve, ask for a version.
      return { ...page, planVersion: plan.version };
    }),

    projectRequest(`POST /${plans}/:planId/reserves`, batchRules, (call) =>
      changed(call, (plan) => reserveTubes(call.project, plan, call.change(), call.read(ReserveInput))),
    ),

    projectRequest(`DELETE /${plans}/:planId/reserves/:reserveId`, { adminOnly: true }, (call) =>
      changed(call, (plan) => {
        const { version } = call.read(VersionInput);
        releaseReserve(call.project, plan, call.change(), call.param('reserveId'), version);
      }),
    ),

    projectRequest(`GET /${plans}/:planId/validation`, {}, (call) =>
      validateDraft(call.project, planOf(call)),
    ),

    projectRequest(`POST /${plans}/:planId/approve`, { adminOnly: true }, (call) =>
      changed(call, (plan) => approveDraft(call.project, call.change(), plan, call.read(PlanApprovalInput))),
    ),

    projectRequest(`POST /${plans}/:planId/withdraw`, { adminOnly: true }, (call) =>
      changed(call, (plan) =>
        withdrawPlan(call.project, plan, call.change(), call.read(PlanWithdrawInput).version),
      ),
    ),
  ];
}

/** Writes on a plan and returns the whole plan, since the client stores the answer. */
export function changedPlan(
  call: ProjectCall,
  ownerKind: PlanRecord['ownerKind'],
  write: (plan: PlanRecord) => void,
) {
  // The write has to change the plan in place and finish synchronously: its result is ignored and
  // a promise would not be awaited, so the view could show the old state. If the write throws, no
  // view is built.
  const plan = findPlan(call, ownerKind);
  write(plan);
  return planView(call.store, call.project, plan);
}

/**
 * A plan of the other kind is treated just like an unknown id. Asking for a Pop plan under
 * `/splice-plans/` therefore ends in `found`, and a write meant for one kind can't reach the
 * other.
 */
function findPlan({ project, param }: ProjectCall, ownerKind: PlanRecord['ownerKind']): PlanRecord {
  const plan = project.plans.get(param('planId'));
  return found(plan?.ownerKind === ownerKind ? plan : undefined);
}

/** The texts by which a splice can be found. */
function textsOf(project: ProjectRecord, splice: AssignmentRecord): string[] {
  const { evs } = findPosition(project, splice);
  // flatMap drops the empty array that stands in for a tube the project doesn't have, so such a
  // tube adds no search text instead of failing the request.
  const tubes = [splice.sourceTubeId, splice.targetTubeId].flatMap((id) => project.tubes.get(id ?? '') ?? []);
  // The EVS number is written with its prefix, so number 70 can be searched as "EVS 70". A splice
  // without an EVS or a note gives an empty text there.
  return [
    ...tubes.map((tube) => nameTubeWithCable(project, tube)),
    evs ? `EVS ${evs.number}` : '',
    splice.note ?? '',
  ];
}
