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
  ['a workbook that is not stored', withoutWorkbook, 'excelErrors', 'preview'],
  ['a PDF', pdf, 'smartReview', 'smartReview'],
  ['a PDF that was read only in part', testAnalysis, 'upload', 'upload'],
  ['an approved import', { ...pdf, status: 'APPROVED' }, 'smartReview', 'confirm'],
  ['a created project', { ...testSession, status: 'APPLIED' }, 'excelErrors', 'result'],
  ['a failed creation', { ...testSession, status: 'FAILED' }, 'excelErrors', 'excelErrors'],
])(
  'chooses the first step after the upload, and the step to resume, for %s',
  (_, answer, uploaded, resumed) => {
    expect(stepAfterUpload(answer)).toBe(uploaded);
    expect(stepToResume(answer)).toBe(resumed);
  },
);

const review = 'preview excelErrors spliceMap validation';
it.each<readonly [string, ImportSession | undefined, string]>([
  ['no import', undefined, 'upload'],
  ['an import without errors', testSession, `upload ${review} confirm`],
  [
    'an import with an error',
    { ...testSession, summary: { ...testSession.summary, valid: false } },
    `upload ${review}`,
  ],
  [
    'an approved import that is no longer valid',
    { ...testSession, status: 'APPROVED', summary: { ...testSession.summary, valid: false } },
    `upload ${review} confirm`,
  ],
  ['a failed import', { ...testSession, status: 'FAILED' }, `upload ${review} confirm result`],
  ['a PDF', pdf, 'upload smartReview preview spliceMap validation'],
])('lets the user open only the permitted steps for %s', (_, session, expected) => {
  const decisions = { warningsAcknowledged: false, separateCopy: { isChosen: false, name: '' } };
  const open = stepsOf(session).filter((step) => isStepOpen(step, session, decisions));
  expect(open.join(' ')).toBe(expected);
});

const { counts } = testSession.summary;
const faulty = { summary: { ...testSession.summary, counts: { ...counts, errorCount: 1 } } };
it.each<readonly [string, ImportStep, Partial<ImportSession>, boolean]>([
  ['errors', 'excelErrors', faulty, false],
  ['errors in a cancelled import', 'excelErrors', { ...faulty, status: 'CANCELLED' }, true],
  ['no errors', 'excelErrors', {}, true],
  ['a result to accept', 'smartReview', {}, false],
])('with %s, tells whether anything is left to do in the step %s', (_, step, changes, expected) => {
  expect(isSettled(step, { ...testSession, ...changes })).toBe(expected);
});
