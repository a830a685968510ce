import type { TechnicalChangeRecord } from './corrections.ts';
import type { CableRecord, CassetteRecord, EvsRecord } from './network.ts';
import type { AssignmentRecord, PlanRecord } from './plans.ts';
import type { ProjectRecord } from './project.ts';

/** The approved plan of a Muffe or a POP. */
export function findActivePlan(project: ProjectRecord, ownerId: string): PlanRecord | undefined {
  return findPlanWith(project, ownerId, 'APPROVED');
}

export function findDraft(project: ProjectRecord, ownerId: string): PlanRecord | undefined {
  return findPlanWith(project, ownerId, 'DRAFT');
}

function findPlanWith({ plans }: ProjectRecord, ownerId: string, status: PlanRecord['status']) {
  for (const plan of plans.values()) {
    if (plan.ownerId === ownerId && plan.status === status) return plan;
  }
  return undefined;
}

/** All plans that contain the cable, in any state. */
export function plansWithCable(project: ProjectRecord, cableId: string): PlanRecord[] {
  return [...project.plans.values()].filter((plan) =>
    plan.cables.some((planned) => planned.cableId === cableId),
  );
}

/** The draft plans that take effect together with a technical change. */
export function draftsOf(project: ProjectRecord, { planIds }: TechnicalChangeRecord): PlanRecord[] {
  return planIds.flatMap((planId) => project.plans.get(planId) ?? []);
}

/** The splices of a plan that use a tube of the cable. */
export function splicesOf(plan: PlanRecord, { tubeIds }: CableRecord): AssignmentRecord[] {
  return plan.assignments.filter(({ sourceTubeId, targetTubeId }) =>
    [sourceTubeId, targetTubeId].some((tubeId) => tubeId !== null && tubeIds.includes(tubeId)),
  );
}

/** Whether a splice of the cable is completed, in any plan: withdrawing a plan doesn't undo the crew's work. */
export function hasCompletedSplice(project: ProjectRecord, cable: CableRecord): boolean {
  return plansWithCable(project, cable.id).some((plan) =>
    splicesOf(plan, cable).some(({ progress }) => progress.completed),
  );
}

/** Finds a splice and its plan, which can be in any state. */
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

export type SplicePosition = Partial<Pick<AssignmentRecord, 'evsId' | 'cassetteId' | 'positionId'>>;

/** The EVS, cassette and position of a splice at a POP, as far as they have been chosen. */
export function findPosition(
  project: ProjectRecord,
  { evsId, cassetteId, positionId }: SplicePosition,
): {
  readonly evs?: EvsRecord;
  readonly cassette?: CassetteRecord;
  readonly position?: CassetteRecord['positions'][number];
} {
  const evs = project.evs.get(evsId ?? '');
  const cassette = evs?.cassettes.find(({ id }) => id === cassetteId);
  return { evs, cassette, position: cassette?.positions.find(({ id }) => id === positionId) };
}
