import type { SpliceProposal } from '../../core/contracts/editing.ts';
import { translate } from '../../translations/translate.ts';

type Place = Pick<SpliceProposal, 'evsNumber' | 'cassetteNumber' | 'positionCode'>;

/** Names the proposed EVS position, as far as the documents specify it. */
export function nameProposedPlace({ evsNumber, cassetteNumber, positionCode }: Place): string {
  const cassette = cassetteNumber && `${translate('pop.cassette')} ${cassetteNumber}`;
  return [`EVS ${evsNumber}`, cassette, positionCode].filter(Boolean).join(' · ');
}
