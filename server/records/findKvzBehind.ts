import { findActivePlan } from './findPlan.ts';
import type { TubeRecord } from './network.ts';
import type { AssignmentRecord, PlanRecord } from './plans.ts';
import type { ProjectRecord } from './project.ts';

/** Follows the fibres of a splice away from the POP, through approved plans, to the cabinet that they serve. */
export function findKvzBehind(
  project: ProjectRecord,
  { ownerKind, ownerId }: PlanRecord,
  { sourceTubeId, targetTubeId }: Pick<AssignmentRecord, 'sourceTubeId' | 'targetTubeId'>,
): string | undefined {
  let tube = project.tubes.get((ownerKind === 'Pop' ? sourceTubeId : targetTubeId) ?? '');
  let from = ownerId;
  const visited = new Set<TubeRecord>();
  while (tube !== undefined && !visited.has(tube)) {
    visited.add(tube);
    const point = project.cables.get(tube.cableId)?.ends.find((end) => end.point.id !== from)?.point;
    if (point?.kind === 'Kvz') return point.id;
    if (point === undefined) return undefined;
    tube = crossSplice(project, point.id, tube);
    from = point.id;
  }
  return undefined;
}

function crossSplice(project: ProjectRecord, ownerId: string, { id }: TubeRecord): TubeRecord | undefined {
  const splice = findActivePlan(project, ownerId)?.assignments.find(
    ({ sourceTubeId, targetTubeId }) => sourceTubeId === id || targetTubeId === id,
  );
  const nextId = splice?.sourceTubeId === id ? splice.targetTubeId : splice?.sourceTubeId;
  return project.tubes.get(nextId ?? '');
}
