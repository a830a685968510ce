import type { SpliceProposal } from '../../core/contracts/editing.ts';
import { translate } from '../../translations/translate.ts';

type Place = Pick<SpliceProposal, 'evsNumber' | 'cassetteNumber' | 'positionCode'>;

/** As far as the documents tell. */
export function nameProposedPlace({ evsNumber, cassetteNumber, positionCode }: Place): string {
  const cassette = cassetteNumber && `${translate('pop.cassette')} ${cassetteNumber}`;
  return [`EVS ${evsNumber}`, cassette, positionCode].filter(Boolean).join(' · ');
}
