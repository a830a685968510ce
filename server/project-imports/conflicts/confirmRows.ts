import { Refusal } from '../../Refusal.ts';
import type { Workbench } from '../workbook/Workbench.ts';
import type { DecisionOf } from './planDecision.ts';

const reviewedSheets = ['PoP', 'Connections', 'SpliceMap', 'EVSSpliceMap'] as const;

/** Confirms rows as they stand. */
export function confirmRows(bench: Workbench, { targets }: DecisionOf<'CONFIRM_EXISTING'>): void {
  for (const target of targets) {
    const sheet = reviewedSheets.find((name) => name === target.sheet);
    if (sheet === undefined) throw new Refusal(422, 'EXCEL_FIELD_NOT_EDITABLE');
    bench.set(bench.row(sheet, target.row), { ReviewStatus: 'CONFIRMED' });
  }
}
