/*
 * Serves the conflicts of an import session to administrators, takes decisions on them, and lists
 * past corrections. A decision is applied to the draft that readCorrection returns, and the answer
 * is then built from that same draft.
 */
import { ConflictDecision } from '../../src/core/contracts/importWorkbook.ts';
import { request } from '../http/request.ts';
import { decideConflict } from '../project-imports/conflicts/decideConflict.ts';
import { describeConflicts } from '../project-imports/conflicts/describeConflicts.ts';
import { describeHistory } from '../project-imports/workbook/describeHistory.ts';
import { answerImport, languageOf } from './importRequests.ts';
import { bulkRules, readCorrection, workbookOf } from './readCorrection.ts';

/** The conflicts in an imported workbook, the decisions on them, and the history of corrections. */
export const conflictRequests = [
  request('GET /project-imports/:sessionId/conflicts', { adminOnly: true }, (call) =>
    describeConflicts(workbookOf(call), languageOf(call)),
  ),

  request('POST /project-imports/:sessionId/resolve-conflict', bulkRules, (call) => {
    const { draft, input } = readCorrection(call, ConflictDecision);
    // The decision must come before describeConflicts. In the other order, the answer would pair a
    // fresh validation result with the conflicts as they stood before the decision.
    const revalidationResult = decideConflict(draft, call.change(), input, languageOf(call));
    const conflicts = describeConflicts(draft, languageOf(call));
    return { conflicts, revalidationResult, session: answerImport(call, draft) };
  }),

  request('GET /project-imports/:sessionId/history', { adminOnly: true }, (call) => ({
    entries: describeHistory(call.store.records, workbookOf(call), languageOf(call)),
  })),
];
