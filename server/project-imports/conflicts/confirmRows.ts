import { Refusal } from '../../Refusal.ts';
import { confirmSound, isReviewed } from '../engineering/chooseSound.ts';
import type { Workbench } from '../workbook/Workbench.ts';
import type { DecisionOf } from './planDecision.ts';

/** Confirms rows as they are, except those that contain a mistake. */
export function confirmRows(bench: Workbench, { targets }: DecisionOf<'CONFIRM_EXISTING'>): void {
  if (!targets.every(isReviewed)) throw new Refusal(422, 'EXCEL_FIELD_NOT_EDITABLE');
  confirmSound(bench, targets);
}
