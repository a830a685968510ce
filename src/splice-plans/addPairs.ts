import { apiPath, joinPaths } from '../core/api/apiPath.ts';
import { searchAnswer } from '../core/api/findWritten.ts';
import { type ServerWrite, serverWrite } from '../core/api/serverWrite.ts';
import type { AssignmentBatchInput } from '../core/contracts/splicePlans.ts';
import { planKinds, planQuery } from './planKinds.ts';
import { muffeSplicesQuery } from './planSplices.ts';
import { searchPlanPart } from './searchPlan.ts';

/** Adds splices to a closure's draft. */
export function addPairs(projectId: string, planId: string, input: AssignmentBatchInput): ServerWrite {
  const planPath = planKinds.Muffe.planPath(projectId, planId);
  // A plan splices each tube only once, so if all pairs exist, this write has stored them.
  const search = searchPlanPart(
    planQuery(planKinds.Muffe, projectId, planId),
    searchAnswer(muffeSplicesQuery(projectId, planId), (splices) =>
      input.pairs.every(({ sourceTubeId, targetTubeId }) =>
        splices.some(({ source, target }) => source.id === sourceTubeId && target.id === targetTubeId),
      ),
    ),
  );
  const path = joinPaths(planPath, apiPath`/assignments`);
  return serverWrite<AssignmentBatchInput>('POST', path, input, search, { versionOf: planPath });
}
