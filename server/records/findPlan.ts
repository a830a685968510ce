import type { AssignmentRecord, PlanRecord } from './plans.ts';
import type { ProjectRecord } from './project.ts';

/** The approved plan of a Muffe or a POP. */
export function findActivePlan(project: ProjectRecord, ownerId: string): PlanRecord | undefined {
  for (const plan of project.plans.values()) {
    if (plan.ownerId === ownerId && plan.status === 'APPROVED') return plan;
  }
  return undefined;
}

/** An assignment with its plan, whatever state that is in. */
export function findAssignment(
  project: ProjectRecord,
  assignmentId: string,
): { readonly plan: PlanRecord; readonly assignment: AssignmentRecord } | undefined {
  for (const plan of project.plans.values()) {
    const assignment = plan.assignments.find((candidate) => candidate.id === assignmentId);
    if (assignment !== undefined) return { plan, assignment };
  }
  return undefined;
}
