import { apiPath, joinPaths } from '../core/api/apiPath.ts';
import { type ServerWrite, serverWrite } from '../core/api/serverWrite.ts';
import type { PlanApprovalInput } from '../core/contracts/splicePlans.ts';
import type { SplicePlan } from './panel/planParts.ts';
import { type PlanKindEntry, planQuery } from './planKinds.ts';
import { searchPlan } from './searchPlan.ts';
import { wasApproved } from './wasApproved.ts';

/** Approves a draft, which makes it the active plan. */
export function approvePlan(
  kind: PlanKindEntry<SplicePlan>,
  { projectId, id }: Pick<SplicePlan, 'projectId' | 'id'>,
  input: PlanApprovalInput,
): ServerWrite {
  const planPath = kind.planPath(projectId, id);
  const isApproved = searchPlan(planQuery(kind, projectId, id), wasApproved);
  return serverWrite<PlanApprovalInput>('POST', joinPaths(planPath, apiPath`/approve`), input, isApproved, {
    versionOf: planPath,
  });
}
