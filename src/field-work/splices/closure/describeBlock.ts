import { translate, translateFirst } from '../../../translations/translate.ts';
import type { SpliceRow } from './MuffeSpliceModel.ts';

/** Explains why a splice can't be made yet. */
export function describeBlock({ blockedReason }: SpliceRow): string {
  if (!blockedReason) return translate('work.states.BLOCKED');
  return translateFirst([`errors.${blockedReason}`]) ?? translate('remaining.dependency');
}
