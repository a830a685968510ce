import type { PlanRecord } from '../records/plans.ts';

/** Refers to a revision of a plan and to its Muffe or POP, whose page shows it. */
export function planRef({ id, revision, ...plan }: PlanRecord) {
  return { id, revision, ...planOwner(plan) };
}

export function planOwner({ ownerKind, ownerId }: Pick<PlanRecord, 'ownerKind' | 'ownerId'>) {
  return ownerKind === 'Pop' ? { popId: ownerId } : { muffeId: ownerId };
}
