/*
 * Connects the requests for planning at a Muffe or a POP to the functions that change plans and
 * the views that show them. Each handler looks up its records in the call's project, where found
 * refuses what is missing. A changing request then passes them on with call.change() and the
 * parsed input, and builds its answer from the same project afterwards, so that the answer shows
 * the new state.
 */
import {
  KvzPlanInput,
  MuffeSaveInput,
  WorkspaceApprovalInput,
} from '../../src/core/contracts/networkPlanning.ts';
import { planKvzGroups } from '../changes/changeCable.ts';
import { approveWorkspacePlan } from '../changes/changeWorkspacePlan.ts';
import { saveMuffePlan } from '../changes/saveMuffePlan.ts';
import { type ProjectCall, projectRequest, type RequestDefinition } from '../http/request.ts';
import { found, Refusal } from '../Refusal.ts';
import type { PlanOwner } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { cableView } from '../views/cableView.ts';
import { distributionView } from '../views/distributionView.ts';
import { planView } from '../views/planView.ts';
import { workspaceSaved, workspaceView } from '../views/workspaceView.ts';

/** Enough to list every tube of the cables at a Muffe. */
const save = { adminOnly: true, once: true, maxBytes: 3 * 1024 * 1024 } as const;

/** Planning at a Muffe or a POP. Saving and approving take one request each. */
export const workspaceRequests: readonly RequestDefinition[] = [
  projectRequest('GET /planning-workspace/:kind/:ownerId', {}, (call) =>
    workspaceView(call.store, call.project, ownerOf(call)),
  ),

  projectRequest('GET /planning/distribution/:cableId', {}, ({ project, param, query }) => {
    // The kind is needed only to choose the collection to search. The view gets the id alone.
    const { ownerId } = findOwner(project, query.get('ownerType'), query.get('ownerId'));
    return distributionView(project, ownerId, found(project.cables.get(param('cableId'))));
  }),

  projectRequest('POST /planning-workspace/MUFFE/:ownerId/save', save, (call) => {
    const { project, param, read, change } = call;
    const { id } = found(project.muffen.get(param('ownerId')));
    // The path fixes the kind, so a POP's plan can't be saved with this request.
    return workspaceSaved(project, saveMuffePlan(project, id, change(), read(MuffeSaveInput)));
  }),

  projectRequest(
    'POST /planning-workspace/:kind/:ownerId/approve',
    { adminOnly: true, once: true },
    (call) => {
      const { store, project, read, change } = call;
      // The plan and version that the client has seen, against which the approval is checked.
      const seen = read(WorkspaceApprovalInput);
      return planView(store, project, approveWorkspacePlan(project, change(), ownerOf(call), seen));
    },
  ),

  projectRequest('PATCH /cables/:cableId/kvz-plan', { adminOnly: true }, (call) => {
    const { store, project, param, read, change } = call;
    const cable = found(project.cables.get(param('cableId')));
    planKvzGroups(project, cable, change(), read(KvzPlanInput));
    // Reads the record that planKvzGroups has just changed, so it has to come after it.
    return cableView(store, project, cable);
  }),
];

function ownerOf({ project, param }: ProjectCall): PlanOwner {
  return findOwner(project, param('kind'), param('ownerId'));
}

/**
 * Translates the kind in a request, MUFFE or POP, into the one in the records. The spelling must
 * match exactly, and a missing kind gets a 404 like an unknown one. A missing id passes through
 * the same lookup and the same found as one that was given.
 */
function findOwner(project: ProjectRecord, kind: string | null, id: string | null): PlanOwner {
  if (kind === 'POP') return { ownerKind: 'Pop', ownerId: found(project.pops.get(id ?? '')).id };
  if (kind !== 'MUFFE') throw new Refusal(404, 'NOT_FOUND');
  return { ownerKind: 'Muffe', ownerId: found(project.muffen.get(id ?? '')).id };
}
