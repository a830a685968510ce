import { request } from '../http/request.ts';
import { describeConflicts } from '../project-imports/conflicts/describeConflicts.ts';
import { describeHistory } from '../project-imports/workbook/describeHistory.ts';
import { languageOf } from './importRequests.ts';
import { workbookOf } from './readCorrection.ts';

/** The conflicts in an imported workbook, their decisions, and the history of its corrections. */
export const conflictRequests = [
  request('GET /project-imports/:sessionId/history', { adminOnly: true }, (call) => ({
    entries: describeHistory(call.store.records, workbookOf(call), languageOf(call)),
  })),
  request('GET /project-imports/:sessionId/conflicts', { adminOnly: true }, (call) =>
    describeConflicts(workbookOf(call), languageOf(call)),
  ),
];
