import { describe, expect, it } from 'vitest';
import { ApiError } from '../../core/api/ApiError.ts';
import type { ImportIssue } from '../../core/contracts/importModel.ts';
import type { ApplyResult, ImportAnswer, ImportSession } from '../../core/contracts/projectImports.ts';
import { testSession } from '../sessionFixture.ts';
import { testAnalysis } from './analysisFixture.ts';
import { changeWizard, startWizard, type WizardAction, type WizardState } from './wizardState.ts';

const id = testSession.sessionId;
const applied = { ...testSession, status: 'APPLIED', projectId: 'project-1' };
const result: ApplyResult = { applied: true, projectId: 'project-1', idempotent: false };

describe('the wizard after a change of the address', () => {
  it('discards all state of the previous import, and nothing else', () => {
    const before = play(
      startWizard(id),
      { type: 'restored', visit: 0, answer: { ...testSession, targetPlanStatus: 'DRAFT' } },
      { type: 'copyChanged', separateCopy: { isChosen: true, name: 'Lindenhof 2' } },
      { type: 'warningsAcknowledged', isAcknowledged: true },
      { type: 'writeBegun', visit: 0, write: 'apply' },
      { type: 'applyKeyMade', visit: 0, key: 'key-1' },
      { type: 'applyUnanswered', visit: 0 },
      { type: 'failed', visit: 0, error: new Error() },
      { type: 'addressChanged', sessionId: 'import-2' },
    );
    expect(before.open).toEqual({ ...startWizard('import-2').open, visit: 1 });
    expect(before).toMatchObject({ format: 'excel', targetPlanStatus: 'DRAFT' });
  });

  it.each<WizardAction>([
    { type: 'restored', visit: 0, answer: testSession },
    { type: 'updated', visit: 0, answer: applied },
    { type: 'uploaded', visit: 0, answer: testSession, file: undefined },
    { type: 'applied', visit: 0, result },
    { type: 'applyChecked', visit: 0, answer: applied },
    { type: 'failed', visit: 0, error: new Error() },
    { type: 'writeEnded', visit: 0, write: 'review' },
  ])('ignores a late answer for the previous import: $type', (late) => {
    const other = play(startWizard(id), { type: 'addressChanged', sessionId: undefined });
    expect(changeWizard(other, late)).toBe(other);
  });

  it('allows no second upload until the previous one has ended', () => {
    const left = play(
      startWizard(undefined),
      { type: 'writeBegun', visit: 0, write: 'upload' },
      { type: 'addressChanged', sessionId: id },
    );
    expect(left).toMatchObject({ isUploading: true, open: { running: undefined } });
    expect(changeWizard(left, { type: 'writeEnded', visit: 0, write: 'upload' }).isUploading).toBe(false);
  });
});

it.each([
  ['a workbook', testSession, 'excelErrors'],
  ['a partial analysis', testAnalysis, 'upload'],
])('shows %s after its upload without fetching it again', (_, answer, step) => {
  const { open, uploaded } = play(
    startWizard(undefined),
    { type: 'uploaded', visit: 0, answer, file: undefined },
    { type: 'addressChanged', sessionId: answer.sessionId },
  );
  expect({ ...open, uploaded }).toMatchObject({ content: answer, step, uploaded: undefined });
});

it('ignores a finished upload if the user has selected another file since', () => {
  const file = new File(['a'], 'Lindenhof.xlsx');
  const next = play(startWizard(undefined), { type: 'fileChosen', file: new File(['b'], 'Ulmenhof.xlsx') });
  expect(changeWizard(next, { type: 'uploaded', visit: 0, answer: testSession, file })).toBe(next);
});

it('keeps the selected file only for as long as its format is selected', () => {
  const selectedFile = new File(['a'], 'Lindenhof.xlsx');
  const chosen = play(startWizard(id), { type: 'fileChosen', file: selectedFile });
  const restore = (answer: ImportAnswer) => changeWizard(chosen, { type: 'restored', visit: 0, answer });
  expect(restore(testSession)).toMatchObject({ format: 'excel', selectedFile });
  expect(restore(testAnalysis)).toMatchObject({ format: 'pdf', selectedFile: undefined });
  const other = changeWizard(chosen, { type: 'formatChosen', format: 'pdf' });
  expect(other).toMatchObject({ format: 'pdf', selectedFile: undefined });
});

describe('an answer', () => {
  const [first, second] = ['Erste', 'Zweite'].map(
    (code): ImportIssue => ({
      severity: 'WARNING',
      code,
      message: code,
      requiresResolutionBeforeApply: false,
    }),
  );
  const withWarnings = (...warnings: (ImportIssue | undefined)[]): ImportSession => ({
    ...testSession,
    warnings: warnings.filter((warning) => warning !== undefined),
  });

  it.each([
    ['the same warnings', withWarnings(first, second), true],
    ['one warning less', withWarnings(second), true],
    ['a new warning', withWarnings(first), false],
  ])('with %s decides whether the warnings stay acknowledged', (_, answer, expected) => {
    const known = expected ? withWarnings(first, second) : withWarnings(second);
    const { open } = play(
      startWizard(id),
      { type: 'restored', visit: 0, answer: known },
      { type: 'warningsAcknowledged', isAcknowledged: true },
      { type: 'updated', visit: 0, answer },
    );
    expect(open.warningsAcknowledged).toBe(expected);
  });

  it('leads to the result once it contains the project, whatever was requested', () => {
    const error = new Error();
    const confirming = play(
      startWizard(id),
      { type: 'restored', visit: 0, answer: { ...testSession, status: 'APPROVED' } },
      { type: 'failed', visit: 0, error },
    );
    const updated = play(confirming, { type: 'updated', visit: 0, answer: testSession });
    expect(updated.open).toMatchObject({ step: 'confirm', error });
    for (const action of [
      { type: 'updated', visit: 0, answer: applied },
      { type: 'applyChecked', visit: 0, answer: applied },
      { type: 'applied', visit: 0, result },
    ] as const) {
      const { open } = changeWizard(confirming, action);
      expect(open).toMatchObject({ step: 'result', error: undefined, content: { projectId: 'project-1' } });
    }
  });

  it.each([
    ['a refusal', new ApiError(409, 'IMPORT_VALIDATION_FAILED'), true],
    ['a lost answer', new ApiError(503, 'NOT_STORED', undefined, false), false],
  ])('that the creation has failed keeps the error of %s: %s', (_, error, isKept) => {
    const { open } = play(
      startWizard(id),
      { type: 'restored', visit: 0, answer: { ...testSession, status: 'APPROVED' } },
      { type: 'failed', visit: 0, error },
      { type: 'applyChecked', visit: 0, answer: { ...testSession, status: 'FAILED' } },
    );
    expect(open).toMatchObject({ step: 'result', error: isKept ? error : undefined });
  });

  it('to an outdated comparison changes nothing', () => {
    const state = play(startWizard(id), { type: 'restored', visit: 0, answer: testSession });
    const diff = { canApply: false, blockingReasons: [], matchedProjects: [] };
    const compare = (version: number) =>
      changeWizard(state, { type: 'compared', visit: 0, diff, version }).open.content;
    expect(compare(1)).toMatchObject({ diff });
    expect(compare(0)).toBe(testSession);
  });
});

function play(state: WizardState, ...actions: readonly WizardAction[]): WizardState {
  return actions.reduce(changeWizard, state);
}
