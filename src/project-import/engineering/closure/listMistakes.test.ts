/*
 * Checks that workbook errors are grouped by splice row, with the place removed from the start of
 * each message.
 */
import { expect, test } from 'vitest';
import type { ImportIssue } from '../../../core/contracts/importModel.ts';
import { listMistakes } from './listMistakes.ts';

/**
 * The message has a second colon after its place, so cutting at the last colon would lose part of
 * the text.
 */
const issue: ImportIssue = {
  severity: 'ERROR',
  code: 'TUBE_USED_TWICE',
  message: 'Blatt SpliceMap, Zeile 3, IncomingHkBd: Schon vergeben: bitte ändern.',
  requiresResolutionBeforeApply: true,
  details: { sheet: 'SpliceMap', row: 3, field: 'IncomingHkBd' },
};
/**
 * Details are merged over those of the base issue, so sheet, row and field stay unless a case
 * replaces them.
 */
const at = (message: string, details: object): ImportIssue => ({
  ...issue,
  message,
  details: { ...issue.details, ...details },
});

test('lists the errors of each splice without repeating its place in the workbook', () => {
  // One issue with rows 3 and 4 is listed under both. The issue on ReviewStatus and the one on the
  // EVS sheet are left out.
  const errors = [
    issue,
    at('Blatt SpliceMap, Zeilen 3–4, OutgoingCableId: Von woanders.', {
      rows: [3, 4],
      field: 'OutgoingCableId',
    }),
    at('Ohne Ort', { row: 5 }),
    at('Noch zu bestätigen', { row: 6, field: 'ReviewStatus' }),
    at('Anderes Blatt', { sheet: 'EVSSpliceMap', row: 7 }),
  ];
  expect([...listMistakes({ errors })]).toEqual([
    [3, ['Schon vergeben: bitte ändern.', 'Von woanders.']],
    [4, ['Von woanders.']],
    [5, ['Ohne Ort']],
  ]);
});
