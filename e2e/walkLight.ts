import { found } from '../server/Refusal.ts';
import { findActivePlan, findDraft } from '../server/records/findPlan.ts';
import type { PlanRecord } from '../server/records/plans.ts';
import type { ProjectRecord } from '../server/records/project.ts';

/** A tube that a cabinet uses and that gets no light. */
export interface DarkTube {
  readonly cabinet: string;
  /** The closure or POP that keeps it in reserve; none where it ends without a plan. */
  readonly keptAt: string | undefined;
  /** The closures and POPs that it leads through. */
  readonly through: readonly string[];
}

/** Follows each cabinet's tubes through the records, with these drafts as if they were in force already. */
export function listDarkTubes(
  project: ProjectRecord,
  drafts: readonly PlanRecord[] = [],
): readonly DarkTube[] {
  const planOf = (ownerId: string) =>
    drafts.find((draft) => draft.ownerId === ownerId) ?? findActivePlan(project, ownerId);
  return [...project.cables.values()].flatMap(({ ends, tubeIds, kvzPlan }) => {
    const cabinet = ends.find(({ point }) => point.kind === 'Kvz');
    const number = project.kvz.get(cabinet?.point.id ?? '')?.number;
    if (!cabinet || !number) return [];
    return (kvzPlan?.activeGroups ?? []).flatMap((group) => {
      const through: string[] = [];
      let tubeId = found(tubeIds[group - 1]);
      let from = cabinet.point.id;
      for (;;) {
        const cable = cableOf(project, tubeId, drafts);
        const end = found(cable.ends.find(({ point }) => point.id !== from)).point;
        const plan = planOf(end.id);
        through.push(end.id);
        from = end.id;
        const splice = plan?.assignments.find(({ sourceTubeId, targetTubeId }) =>
          [sourceTubeId, targetTubeId].includes(tubeId),
        );
        if (!splice) {
          const isKept = plan?.reserves.some((reserve) => reserve.tubeId === tubeId);
          return [{ cabinet: number, keptAt: isKept ? end.id : undefined, through }];
        }
        if (end.kind === 'Pop') return [];
        tubeId = found(splice.sourceTubeId === tubeId ? splice.targetTubeId : splice.sourceTubeId);
      }
    });
  });
}

/** A cable of a change isn't laid yet. */
function cableOf(project: ProjectRecord, tubeId: string, drafts: readonly PlanRecord[]) {
  const { cableId } = found(project.tubes.get(tubeId));
  const isForeseen = drafts.some(({ technicalChangeId }) => technicalChangeId !== null);
  return found(project.cables.get(cableId) ?? (isForeseen ? project.cablesOutside.get(cableId) : undefined));
}

/** Those that the plan being made at a closure or POP is about. */
export function listDarkAt(project: ProjectRecord, ownerId: string): readonly DarkTube[] {
  const draft = findDraft(project, ownerId);
  return listDarkTubes(project, draft ? [draft] : []).filter(({ through }) => through.includes(ownerId));
}
