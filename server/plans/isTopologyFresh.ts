import { cablesAt } from '../records/cablesAt.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';

/** Whether no cable ends at the plan's object that came after the plan was begun and isn't part of it. */
export function isTopologyFresh(
  project: ProjectRecord,
  { ownerId, knownCableIds, cables }: PlanRecord,
): boolean {
  const known = new Set([...knownCableIds, ...cables.map(({ cableId }) => cableId)]);
  return cablesAt(project, ownerId).every(({ id }) => known.has(id));
}
