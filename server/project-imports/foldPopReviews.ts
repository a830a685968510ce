/*
 * Replays the reviews of the project's POP in the order of the changes and returns the state they
 * lead to. Changes of other kinds are skipped, and without a POP review the result is the default
 * state itself. Each review yields a new object with new collections, so that shared default is
 * never altered.
 */
import type { ImportPop } from '../../src/core/contracts/importModel.ts';
import type { PopReview } from '../../src/core/contracts/projectImports.ts';
import type { ImportChange } from '../records/projectImports.ts';

/** Key of the POP that is created automatically if the source contains none. */
export const madePopKey = 'pop:auto';

/** The decisions about the project's POP. */
export interface PopDecisions extends Readonly<Pick<ImportPop, 'designation' | 'address' | 'physicalType'>> {
  readonly isConfirmed: boolean;
  readonly cableKeys: ReadonlySet<string>;
  readonly evsKeys: ReadonlySet<string>;
  /** The POP's key by the key to which a cable refers. */
  readonly links: ReadonlyMap<string, string>;
}

const undecided: PopDecisions = {
  designation: 'PoP-01',
  address: '',
  physicalType: 'POP',
  isConfirmed: false,
  cableKeys: new Set(),
  evsKeys: new Set(),
  links: new Map(),
};

export function foldPopReviews(changes: readonly ImportChange[]): PopDecisions {
  return changes
    .flatMap((change) => (change.kind === 'POP' ? [change.review] : []))
    .reduce(decide, undecided);
}

function decide(pop: PopDecisions, review: PopReview): PopDecisions {
  switch (review.decision) {
    case 'EDIT':
    case 'CONFIRM': {
      const { designation, physicalType, address = pop.address, decision } = review;
      // An edit after a confirmation keeps the confirmation; only a rejection withdraws it.
      const isConfirmed = pop.isConfirmed || decision === 'CONFIRM';
      return { ...pop, designation, physicalType, address, isConfirmed };
    }
    case 'REJECT': {
      // Rejecting also empties what was confirmed or linked, but the edited designation, type and
      // address stay.
      const { cableKeys, evsKeys, links } = undecided;
      return { ...pop, isConfirmed: false, cableKeys, evsKeys, links };
    }
    case 'CONFIRM_CABLE':
      return { ...pop, cableKeys: new Set([...pop.cableKeys, review.cableKey]) };
    case 'CONFIRM_EVS':
      return { ...pop, evsKeys: new Set([...pop.evsKeys, review.evsKey]) };
    case 'LINK_REFERENCE':
      // Of two links with the same key the later one wins.
      return { ...pop, links: new Map([...pop.links, [review.referenceKey ?? '', review.nodeId]]) };
  }
}
