import type { Sheets } from '../../records/sheets.ts';
import { layPop } from '../engineering/definePop.ts';
import { type FullImport, modelOf } from '../modelOf.ts';
import type { IssueLanguage } from '../writeIssue.ts';
import { copyWith } from './correctImport.ts';
import { correctSheets } from './correctSheets.ts';
import { findIds } from './recordIds.ts';
import { Workbench } from './Workbench.ts';

/**
 * Returns the rows of the corrected workbook. An automatically created POP is added as a row once it is confirmed:
 * otherwise the same decisions would be necessary when the workbook is uploaded again.
 */
export function mendSheets(draft: FullImport, language: IssueLanguage): Sheets {
  const model = modelOf(draft, language);
  const [pop] = model.pops;
  const isMade = model.sourceMeta.popAutoCreated && pop?.recognitionStatus === 'ADMIN_CONFIRMED';
  if (!isMade) return correctSheets(draft.source.sheets, draft.changes);
  const idOf = findIds(model);
  const bench = new Workbench(draft, language);
  const { designation: popNumber, physicalType, address } = pop;
  const linkCableIds = model.cables.filter(({ endA }) => endA.key === pop.key).map(({ key }) => idOf(key));
  layPop(bench, { popNumber, physicalType, address, city: '', note: '', linkCableIds });
  const { source, changes } = copyWith(draft, bench.edits);
  return correctSheets(source.sheets, changes);
}
