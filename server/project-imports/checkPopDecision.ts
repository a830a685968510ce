/*
 * Guards decisions about a POP: each one is compared with the import model, and a 422 refusal is
 * thrown when it doesn't fit. Nothing is changed or returned, so a normal return means that the
 * decision passed. The facts about the POP are worked out once before the switch, and the cases
 * add their own conditions to them.
 */
import type { ImportModel } from '../../src/core/contracts/importModel.ts';
import type { PopReview } from '../../src/core/contracts/projectImports.ts';
import { Refusal } from '../Refusal.ts';

/** Refuses a decision about the POP that the current state of the import doesn't allow. */
export function checkPopDecision(model: ImportModel, review: PopReview): void {
  const pop = model.pops.find(({ key }) => key === review.nodeId);
  const isMade = pop !== undefined && model.sourceMeta.popAutoCreated;
  // Cables and EVS of a POP can only be confirmed after the POP itself.
  const isConfirmed = isMade && pop.recognitionStatus === 'ADMIN_CONFIRMED';
  switch (review.decision) {
    case 'EDIT':
    case 'CONFIRM':
    case 'REJECT':
      if (!isMade) throw new Refusal(422, 'INVALID_POP_REVIEW');
      return;
    case 'CONFIRM_CABLE': {
      const cable = model.cables.find(({ key }) => key === review.cableKey);
      // An unknown cable gives two undefined ends, so it is refused with the same code as a cable
      // that runs elsewhere.
      const isAtPop = [cable?.endA.key, cable?.endB.key].includes(review.nodeId);
      if (!isConfirmed || !isAtPop) throw new Refusal(422, 'INVALID_POP_CABLE');
      return;
    }
    case 'CONFIRM_EVS': {
      const evs = model.evsUnits.find(({ key }) => key === review.evsKey);
      if (!isConfirmed || evs?.popKey !== review.nodeId) throw new Refusal(422, 'INVALID_POP_EVS');
      return;
    }
    case 'LINK_REFERENCE': {
      const ends = model.cables.flatMap(({ endA, endB }) => [endA, endB]);
      const isNamed = ends.some(({ kind, key }) => kind === 'POP' && key === review.referenceKey);
      const isMatched = model.pops.some(({ key }) => key === review.referenceKey);
      // The reference must be named by a cable end but match no POP. If a cable starts at P-2 and
      // the model only has P-1, then P-2 can be linked to P-1.
      if (pop === undefined || !isNamed || isMatched) throw new Refusal(422, 'INVALID_POP_REFERENCE');
    }
  }
}
