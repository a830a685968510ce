/*
 * Shows a staged technical change together with the draft plans that belong to it. Mode and reason
 * come from the stored input, and each plan reference is extended by the plan's current status.
 */
import type { TechnicalChange } from '../../src/core/contracts/technicalChanges.ts';
import type { TechnicalChangeRecord } from '../records/corrections.ts';
import { draftsOf } from '../records/findPlan.ts';
import type { ProjectRecord } from '../records/project.ts';
import { planRef } from './planRef.ts';

export function technicalChangeView(project: ProjectRecord, staged: TechnicalChangeRecord): TechnicalChange {
  const { id, version, state, input, connection } = staged;
  return {
    id,
    version,
    mode: input.mode,
    state,
    reason: input.reason,
    connection,
    plans: draftsOf(project, staged).map((plan) => ({ ...planRef(plan), status: plan.status })),
  };
}
