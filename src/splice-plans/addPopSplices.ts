import { apiPath, joinPaths } from '../core/api/apiPath.ts';
import { searchAnswer } from '../core/api/findWritten.ts';
import { type ServerWrite, serverWrite } from '../core/api/serverWrite.ts';
import type { PopAssignmentBatchInput } from '../core/contracts/planning.ts';
import { planKinds, planQuery } from './planKinds.ts';
import { popSplicesQuery } from './planSplices.ts';
import { searchPlanPart } from './searchPlan.ts';

/** Adds splices to a POP's draft. */
export function addPopSplices(
  projectId: string,
  planId: string,
  input: Omit<PopAssignmentBatchInput, 'requestId'>,
): ServerWrite {
  const planPath = planKinds.Pop.planPath(projectId, planId);
  const search = searchPlanPart(
    planQuery(planKinds.Pop, projectId, planId),
    searchAnswer(popSplicesQuery(projectId, planId), (splices) =>
      input.assignments.every(({ sourceTubeId, positionId }) =>
        splices.some((splice) => splice.sourceTubeId === sourceTubeId && splice.positionId === positionId),
      ),
    ),
  );
  const body = { ...input, requestId: crypto.randomUUID() };
  const path = joinPaths(planPath, apiPath`/assignments`);
  return serverWrite<PopAssignmentBatchInput>('POST', path, body, search, { versionOf: planPath });
}
