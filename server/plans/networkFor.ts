import type { TopologyInput } from '../../src/core/contracts/technicalChanges.ts';
import { found } from '../Refusal.ts';
import type { TechnicalChangeRecord } from '../records/corrections.ts';
import { draftsOf, findActivePlan } from '../records/findPlan.ts';
import type { CableEndRecord, CableRecord } from '../records/network.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';
import { toWorkPoint } from '../records/toWorkPoint.ts';

/**
 * Returns a read-only view of the network that a plan is made for. The drafts of a technical change take effect
 * together. So each of them sees the changed cable, and the other drafts as if they were approved.
 */
export function networkFor(project: ProjectRecord, plan: PlanRecord): ProjectRecord {
  const staged = project.technicalChanges.get(plan.technicalChangeId ?? '');
  const cable = project.cables.get(staged?.cableId ?? '');
  if (staged?.state !== 'DRAFT' || cable === undefined) return project;
  const cables = new Map(project.cables);
  const cablesOutside = new Map(project.cablesOutside);
  const laid = foreseeCable(project, cable, staged);
  if (laid.id !== cable.id) {
    cables.delete(cable.id);
    cablesOutside.delete(laid.id);
    cablesOutside.set(cable.id, cable);
  }
  cables.set(laid.id, laid);
  return { ...project, cables, cablesOutside, plans: foreseePlans(project, plan, staged) };
}

/** The ends that cables will have after the technical changes that are being prepared. */
export function foreseeEnds(project: ProjectRecord): CableEndRecord[] {
  return [...project.technicalChanges.values()].flatMap((staged) => {
    const cable = project.cables.get(staged.cableId);
    return staged.state === 'DRAFT' && cable ? foreseeCable(project, cable, staged).ends : [];
  });
}

/** Keeps the choice of tubes that the cabinet uses if the changed or new cable still ends at this cabinet. */
export function keepKvzPlan({ ends, kvzPlan }: CableRecord, { a, b }: TopologyInput): CableRecord['kvzPlan'] {
  const isCabinetKept = ends.every(
    ({ point }) => point.kind !== 'Kvz' || point.id === a.id || point.id === b.id,
  );
  return isCabinetKept ? kvzPlan : null;
}

function foreseeCable(
  project: ProjectRecord,
  cable: CableRecord,
  staged: TechnicalChangeRecord,
): CableRecord {
  const kvzPlan = keepKvzPlan(cable, staged.input);
  if (staged.replacementId !== null) {
    return { ...found(project.cablesOutside.get(staged.replacementId)), kvzPlan };
  }
  const [a, b] = foreseePlaces(cable, staged);
  return {
    ...cable,
    kvzPlan,
    ends: [
      { ...cable.ends[0], ...a },
      { ...cable.ends[1], ...b },
    ],
  };
}

type EndPlace = Pick<CableEndRecord, 'point' | 'microductId'>;

/** The future places of a cable's ends. An end that doesn't change keeps a duct recorded in the meantime. */
export function foreseePlaces(
  { ends: [endA, endB] }: CableRecord,
  { input, formerDucts: [ductA, ductB] }: TechnicalChangeRecord,
): [a: EndPlace, b: EndPlace] {
  const foresee = (end: CableEndRecord, next: TopologyInput['a'], formerDuct: string | null): EndPlace => {
    const isLeftAlone = next.id === end.point.id && next.microductId === formerDuct;
    return { point: toWorkPoint(next), microductId: isLeftAlone ? end.microductId : next.microductId };
  };
  return [foresee(endA, input.a, ductA), foresee(endB, input.b, ductB)];
}

function foreseePlans(
  project: ProjectRecord,
  plan: PlanRecord,
  staged: TechnicalChangeRecord,
): Map<string, PlanRecord> {
  const plans = new Map(project.plans);
  for (const draft of draftsOf(project, staged)) {
    if (draft.id === plan.id) continue;
    plans.delete(findActivePlan(project, draft.ownerId)?.id ?? '');
    plans.set(draft.id, { ...draft, status: 'APPROVED' });
  }
  return plans;
}
