import { Refusal } from '../../Refusal.ts';
import { chooseSound, reviewedSheets } from '../engineering/chooseSound.ts';
import type { Workbench } from '../workbook/Workbench.ts';
import type { DecisionOf } from './planDecision.ts';

/** Confirms rows as they stand, unless something is wrong in them. */
export function confirmRows(bench: Workbench, { targets }: DecisionOf<'CONFIRM_EXISTING'>): void {
  const rows = targets.map(({ sheet: name, row }) => {
    const sheet = reviewedSheets.find((reviewed) => reviewed === name);
    if (sheet === undefined) throw new Refusal(422, 'EXCEL_FIELD_NOT_EDITABLE');
    return { sheet, row };
  });
  for (const { sheet, row } of chooseSound(bench, rows)) {
    bench.set(bench.row(sheet, row), { ReviewStatus: 'CONFIRMED' });
  }
}
