import { createHash } from 'node:crypto';
import type { PlanRecord } from './plans.ts';

/** Identifies the content of a plan, so that work which a device recorded for an outdated plan can be refused. */
export function planSignature({ id, assignments, reserves }: PlanRecord): string {
  const content = [
    id,
    assignments.map((splice) => [splice.id, splice.sourceTubeId, splice.targetTubeId, splice.positionId]),
    reserves.map((reserve) => reserve.tubeId),
  ];
  return createHash('sha256').update(JSON.stringify(content)).digest('hex');
}
