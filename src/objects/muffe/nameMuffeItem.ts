import type { MuffeChecklistCode } from '../../core/contracts/enumerations.ts';
import type { Muffe } from '../../core/contracts/muffe.ts';
import { translate } from '../../translations/translate.ts';

/** What an item of the checklist is called at this closure. */
export function nameMuffeItem(
  { isHouseDistribution }: Pick<Muffe, 'isHouseDistribution'>,
  code: MuffeChecklistCode,
): string {
  return translate(isHouseDistribution ? `houseDistribution.checklist.${code}` : `network.checklist.${code}`);
}
