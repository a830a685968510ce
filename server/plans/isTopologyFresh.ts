import { cablesAt } from '../records/cablesAt.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';

/**
 * Whether the plan is up to date: each cable at its owner was known when the draft was created, or is in the plan.
 */
export function isTopologyFresh(
  project: ProjectRecord,
  { ownerId, knownCableIds, cables }: PlanRecord,
): boolean {
  const known = new Set([...knownCableIds, ...cables.map(({ cableId }) => cableId)]);
  return cablesAt(project, ownerId).every(({ id }) => known.has(id));
}
