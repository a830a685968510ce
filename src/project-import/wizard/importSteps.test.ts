import { expect, it } from 'vitest';
import type { ImportAnswer, ImportSession } from '../../core/contracts/projectImports.ts';
import { testSession } from '../sessionFixture.ts';
import { testAnalysis } from './analysisFixture.ts';
import {
  type ImportStep,
  isSettled,
  isStepOpen,
  stepAfterUpload,
  stepsOf,
  stepToResume,
} from './importSteps.ts';

const pdf = { ...testSession, sourceType: 'PDF_RECOGNITION' } as const;
const withoutWorkbook = { ...testSession, sourceMetadata: {} };

it.each<readonly [string, ImportAnswer, string, string]>([
  ['a workbook', testSession, 'excelErrors', 'excelErrors'],
  ['a workbook that isn’t kept', withoutWorkbook, 'excelErrors', 'preview'],
  ['a plan', pdf, 'smartReview', 'smartReview'],
  ['a plan that was read in part', testAnalysis, 'upload', 'upload'],
  ['an approved import', { ...pdf, status: 'APPROVED' }, 'smartReview', 'confirm'],
  ['a created project', { ...testSession, status: 'APPLIED' }, 'excelErrors', 'result'],
  ['a failed creation', { ...testSession, status: 'FAILED' }, 'excelErrors', 'excelErrors'],
])('opens %s after the upload in the step %s, and later in the step %s', (_, answer, uploaded, resumed) => {
  expect(stepAfterUpload(answer)).toBe(uploaded);
  expect(stepToResume(answer)).toBe(resumed);
});

const review = 'preview excelErrors spliceMap validation';
it.each<readonly [string, ImportSession | undefined, string]>([
  ['no import', undefined, 'upload'],
  ['a clean import', testSession, `upload ${review} confirm`],
  [
    'one with an error',
    { ...testSession, summary: { ...testSession.summary, valid: false } },
    `upload ${review}`,
  ],
  [
    'an approved one that no longer passes',
    { ...testSession, status: 'APPROVED', summary: { ...testSession.summary, valid: false } },
    `upload ${review} confirm`,
  ],
  ['a failed one', { ...testSession, status: 'FAILED' }, `upload ${review} confirm result`],
  ['a plan', pdf, 'upload smartReview preview spliceMap validation'],
])('with %s, lets the user open these steps: %s', (_, session, expected) => {
  const decisions = { warningsAcknowledged: false, separateCopy: { isChosen: false, name: '' } };
  const open = stepsOf(session).filter((step) => isStepOpen(step, session, decisions));
  expect(open.join(' ')).toBe(expected);
});

const { counts } = testSession.summary;
const faulty = { summary: { ...testSession.summary, counts: { ...counts, errorCount: 1 } } };
it.each<readonly [string, ImportStep, Partial<ImportSession>, boolean]>([
  ['faulty rows', 'excelErrors', faulty, false],
  ['faulty rows that nobody can mend any more', 'excelErrors', { ...faulty, status: 'CANCELLED' }, true],
  ['sound rows', 'excelErrors', {}, true],
  ['a result to be accepted', 'smartReview', {}, false],
])('with %s, tells whether anything is left to do in the step %s', (_, step, changes, expected) => {
  expect(isSettled(step, { ...testSession, ...changes })).toBe(expected);
});
