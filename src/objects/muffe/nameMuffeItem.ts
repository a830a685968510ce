import type { MuffeChecklistCode } from '../../core/contracts/enumerations.ts';
import type { Muffe } from '../../core/contracts/muffe.ts';
import { translate } from '../../translations/translate.ts';

/** Names a checklist item. Closures of house distributions have different texts. */
export function nameMuffeItem(
  { isHouseDistribution }: Pick<Muffe, 'isHouseDistribution'>,
  code: MuffeChecklistCode,
): string {
  return translate(isHouseDistribution ? `houseDistribution.checklist.${code}` : `network.checklist.${code}`);
}
