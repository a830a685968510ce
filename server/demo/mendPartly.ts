/*
 * Applies a fixed series of corrections to one imported workbook draft: an edited cell, a new row,
 * a deferred conflict and an added EVS. Each step works on the same draft, so later steps meet
 * what the earlier ones left in it.
 */
import type { ConflictDecision } from '../../src/core/contracts/importWorkbook.ts';
import { decideConflict } from '../project-imports/conflicts/decideConflict.ts';
import { runAction } from '../project-imports/engineering/runAction.ts';
import { findingId } from '../project-imports/findings.ts';
import { isFullImport, modelOf } from '../project-imports/modelOf.ts';
import { correctImport } from '../project-imports/workbook/correctImport.ts';
import { addRow, editCells } from '../project-imports/workbook/correctRows.ts';
import { found } from '../Refusal.ts';
import type { ImportRecord } from '../records/projectImports.ts';
import type { Demo } from './Demo.ts';

/** Corrects a workbook in part, with one change of each kind. The last change can be undone. */
export function mendPartly({ by, office }: Demo, draft: ImportRecord): void {
  if (!isFullImport(draft)) return;
  // The edit is spread last, so its own fields win over the defaults above it. Its summary code
  // also serves as the action.
  const correct = (reason: string, edited: ReturnType<typeof editCells>) =>
    correctImport(draft, by(office, 0), 'de', {
      ...{ panel: 'ROWS', action: edited.summary.code, objectLabel: null, deferred: [], reason },
      ...edited,
    });
  const version = { sheet: 'ProjectInfo', row: 2, column: 'C', value: '1.0' };
  correct('Freigegebene Fassung', editCells(draft, [version]));
  const schacht = { A: 'S-5', B: 'S-405', C: 'Mühlweg 22', D: 'Musterstadt' };
  correct('Neuer Schacht für den zweiten Bauabschnitt', addRow(draft, 'Schacht', schacht));
  // The model is built after both corrections, and the id of the conflict is derived from the
  // issue found in it.
  const color = found(modelOf(draft, 'de').issues.find(({ code }) => code === 'UNKNOWN_MICRODUCT_COLOR'));
  // The draft's version is read here, not at the start, so the decision names the draft as the
  // corrections left it.
  const decision: ConflictDecision = {
    ...{ actionKind: 'DEFER_REVIEW', conflictId: findingId(color), objectLabel: 'VK 401' },
    reason: 'Die Bauleitung klärt die Farbe vor Ort.',
    ...{ expectedVersion: draft.version, expectedModelHash: '' },
  };
  decideConflict(draft, by(office, 0), decision, 'de');
  runAction(draft, by(office, 0), { kind: 'ADD_EVS', evsNumber: 5, panelNumber: 3 }, 'de');
}
