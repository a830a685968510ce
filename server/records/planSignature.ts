import { createHash } from 'node:crypto';
import type { PlanRecord } from './plans.ts';

/** Names the content of a plan: a device that works by another content must not report its splices. */
export function planSignature({ id, assignments, reserves }: PlanRecord): string {
  const content = [
    id,
    assignments.map((splice) => [splice.id, splice.sourceTubeId, splice.targetTubeId, splice.positionId]),
    reserves.map((reserve) => reserve.tubeId),
  ];
  return createHash('sha256').update(JSON.stringify(content)).digest('hex');
}
