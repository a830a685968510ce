import { randomUUID } from 'node:crypto';
import { findFreeTubes } from '../plans/findFreeTubes.ts';
import type { PlanRecord } from '../records/plans.ts';
import type { ProjectRecord } from '../records/project.ts';

/** Makes a reserve of every tube that the draft doesn't use, and confirms the distribution. */
export function completeDraft(
  project: ProjectRecord,
  draft: PlanRecord,
  newId: () => string = randomUUID,
): void {
  for (const tubeId of findFreeTubes(project, draft)) {
    draft.reserves.push({ id: newId(), tubeId, note: null, evsNumber: null });
  }
  draft.distributionConfirmed = true;
  draft.version += 1;
}
