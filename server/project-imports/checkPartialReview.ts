/*
 * Checks a user's decision against the partial analysis before it is recorded, and throws a
 * refusal if it doesn't fit. Decisions about nodes and about connections have separate checks;
 * neither changes the analysis.
 */
import type {
  ConnectionReview,
  PartialPdfAnalysis,
  PopReview,
} from '../../src/core/contracts/projectImports.ts';
import { found, Refusal } from '../Refusal.ts';

/** Refuses a decision that doesn't fit the nodes and references of the analysis. */
export function checkPartialPopReview(
  { popNodes, popReferences = [] }: PartialPdfAnalysis,
  review: PopReview,
): void {
  const node = popNodes.find(({ id }) => id === review.nodeId);
  if (review.decision === 'LINK_REFERENCE') {
    const isKnown = popReferences.some(({ id }) => id === review.referenceId);
    // A rejected node can't take a reference, though it can still be edited or confirmed.
    if (!isKnown || !node || node.reviewStatus === 'REJECTED')
      throw new Refusal(422, 'INVALID_POP_REFERENCE');
  } else if (!node || review.decision === 'CONFIRM_CABLE' || review.decision === 'CONFIRM_EVS') {
    // Confirming cables or EVS isn't possible here even for a known node; analysePartly would
    // leave the node unchanged.
    throw new Refusal(422, 'INVALID_POP_REVIEW');
  }
}

/** Order of the places from the POP on. Light comes from the POP, so a cable never leads back towards it. */
const distances: Readonly<Record<string, number>> = { POP: 0, MUFFE: 1, KVZ: 2 };

export function checkConnectionReview(
  { connections, candidates, cables }: PartialPdfAnalysis,
  review: ConnectionReview,
): void {
  const connection = found(connections.find(({ id }) => id === review.connectionId));
  if (review.decision !== 'CORRECT') return;
  // An empty cable id passes, since it stands for a connection without a cable.
  if (review.cableId && !cables.some(({ id }) => id === review.cableId)) {
    throw new Refusal(422, 'CABLE_NOT_FOUND');
  }
  const distanceOf = (candidateId: string) => {
    // Both ends have to be candidates on the connection's own page. Otherwise the distance is
    // undefined, as it is for a kind that isn't listed.
    const candidate = candidates.find(({ id, page }) => id === candidateId && page === connection.page);
    return distances[candidate?.kind ?? ''];
  };
  const from = distanceOf(connection.sourceId);
  const to = distanceOf(review.targetId);
  if (from === undefined || to === undefined || review.targetId === connection.sourceId) {
    throw new Refusal(422, 'INVALID_CONNECTION_ORIENTATION');
  }
  // Equal distances are allowed: MUFFE to MUFFE is 1 to 1 and passes, while KVZ to MUFFE is 2 to 1
  // and is refused.
  if (to < from) throw new Refusal(422, 'REVERSED_CONNECTION_ORIENTATION');
}
