import type { PlanRecord } from '../records/plans.ts';

/** Names a revision of a plan, and the object whose page shows it. */
export function planRef({ id, revision, ownerKind, ownerId }: PlanRecord) {
  return { id, revision, ...(ownerKind === 'Pop' ? { popId: ownerId } : { muffeId: ownerId }) };
}
