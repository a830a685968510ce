import type { Change } from '../Change.ts';
import { found } from '../Refusal.ts';
import type { TechnicalChangeRecord } from '../records/corrections.ts';
import { findCable } from '../records/findCable.ts';
import { draftsOf } from '../records/findPlan.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { draftForChange, isAffected } from './stageTopology.ts';

/**
 * Adds a newly approved plan to a prepared technical change that affects it. Without a draft to replace this plan,
 * the technical change could never be applied.
 */
export function joinTechnicalChange(project: ProjectRecord, change: Change, plan: PlanRecord): void {
  const lacksDraft = (staged: TechnicalChangeRecord) => {
    const cable = project.cables.get(staged.cableId);
    return (
      staged.state === 'DRAFT' &&
      cable !== undefined &&
      isAffected(plan, cable, staged.input) &&
      !draftsOf(project, staged).some(({ ownerId }) => ownerId === plan.ownerId)
    );
  };
  const staged = [...project.technicalChanges.values()].find(lacksDraft);
  if (staged === undefined) return;
  const cable = found(project.cables.get(staged.cableId));
  const laid = found(findCable(project, staged.replacementId ?? cable.id));
  staged.planIds.push(draftForChange(project, change, plan, { ...staged, cable, laid }).id);
  staged.version += 1;
}
