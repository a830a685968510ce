/*
 * Collects what a technical correction would affect and condenses it for the preview. The finders
 * return Dependents, which the edit kinds use as they are or combine by spreading and replacing
 * single lists. describeDependents then turns the records into counts and short entries. Nothing
 * here changes a record.
 */
import type { TechnicalPreview } from '../../src/core/contracts/editing.ts';
import { plansWithCable, splicesOf } from '../records/findPlan.ts';
import type { CableEndRecord, CableRecord } from '../records/network.ts';
import type { AssignmentRecord, PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';

/** The plans, splices, cables and cable ends that depend on a record. */
export interface Dependents {
  readonly plans: readonly PlanRecord[];
  readonly splices: readonly AssignmentRecord[];
  readonly cables: readonly CableRecord[];
  readonly ends: readonly CableEndRecord[];
}

/**
 * Shared by its users, so spread it into a new object instead of adding to its lists.
 */
export const nothingDepends: Dependents = { plans: [], splices: [], cables: [], ends: [] };

/** The draft and the plan in force of a Muffe or a POP. */
export function currentPlans(project: ProjectRecord, ownerId: string): PlanRecord[] {
  return [...project.plans.values()].filter((plan) => plan.ownerId === ownerId && isCurrent(plan));
}

/** The selected splices of the plans, and their cables. */
export function dependentsInPlans(
  project: ProjectRecord,
  plans: readonly PlanRecord[],
  isTouched: (splice: AssignmentRecord) => boolean = () => true,
): Dependents {
  const splices = plans.flatMap(({ assignments }) => assignments.filter(isTouched));
  const tubeIds = splices.flatMap(({ sourceTubeId, targetTubeId }) => [sourceTubeId, targetTubeId]);
  // The set holds a cable once, however many splices use it. A tube that isn't found adds
  // undefined, which matches no cable below.
  const cableIds = new Set(tubeIds.map((tubeId) => project.tubes.get(tubeId ?? '')?.cableId));
  // Filtering the project's cables keeps their order and leaves out cables that are no longer in
  // the project.
  const cables = [...project.cables.values()].filter(({ id }) => cableIds.has(id));
  return { plans, splices, cables, ends: [] };
}

/** The current plans and splices with a cable, and the given ends of the cable. */
export function dependentsOfCable(
  project: ProjectRecord,
  cable: CableRecord,
  ends: readonly CableEndRecord[],
): Dependents {
  const plans = plansWithCable(project, cable.id).filter(isCurrent);
  return { plans, splices: plans.flatMap((plan) => splicesOf(plan, cable)), cables: [cable], ends };
}

/** The cables that end in one of the ducts. */
export function dependentsOfDucts(
  project: ProjectRecord,
  ducts: readonly { readonly id: string }[],
): Dependents {
  const isInside = ({ microductId }: CableEndRecord) => ducts.some(({ id }) => id === microductId);
  const cables = [...project.cables.values()].filter((cable) => cable.ends.some(isInside));
  // A cable with one end in the ducts and one outside is listed once, with only the inner end.
  return { plans: [], splices: [], cables, ends: cables.flatMap((cable) => cable.ends.filter(isInside)) };
}

export function describeDependents({
  plans,
  splices,
  cables,
  ends,
}: Dependents): TechnicalPreview['dependencies'] {
  // An end with both a marker and an installed label still counts as one performed montage.
  const isBuilt = (end: CableEndRecord) => end.marker !== null || end.physicalLabelInstalled;
  // Of 3 splices with 2 completed, `completed` is 2. `bindings` lists only the ends that lie in a
  // microduct, so it can be shorter than `ends`.
  return {
    completed: splices.filter(({ progress }) => progress.completed).length,
    bindings: ends.filter(({ microductId }) => microductId !== null).map(({ id }) => ({ id })),
    cables: cables.map(({ id, cableDesignation, lineIdentifier, rezizCount }) => {
      return { id, cableDesignation, lineIdentifier, rezizCount };
    }),
    performedMontage: ends.filter(isBuilt).length,
    plans: plans.map(({ id, revision, status }) => ({ id, revision, status })),
  };
}

/**
 * Drafts count as current too, not only the approved plan.
 */
function isCurrent({ status }: PlanRecord): boolean {
  return status !== 'SUPERSEDED';
}
