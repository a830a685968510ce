/*
 * Checks in a browser when ValidationStep reports an import as ready or blocked. The cases cover a
 * matching project, the lock after the approval and each of several flaws in the summary. They
 * find elements by their German texts, and Step supplies the state that the component expects from
 * its caller.
 */
import { useState } from 'react';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import type { ImportDiff, ImportSession } from '../../core/contracts/projectImports.ts';
import { renderForTest } from '../../core/ui/renderForTest.ts';
import { testSession } from '../sessionFixture.ts';
import { ValidationStep } from './ValidationStep.tsx';

/**
 * With canApply false, the checkbox for a separate project is offered; the name of the match is
 * what a new name is compared with.
 */
const existing: ImportDiff = {
  canApply: false,
  blockingReasons: ['PROJECT_EXISTS'],
  matchedProjects: [
    {
      projectId: '1',
      name: 'Lindenhof',
      locality: 'Musterstadt',
      existingCounts: { kvzs: 3, muffes: 3, pops: 1, cables: 6 },
    },
  ],
};
const canContinue = () => page.getByText('Import kann freigegeben werden');
const isBlocked = () => page.getByText('Import ist blockiert');

it('allows a separate project beside a matching one once its name differs', async () => {
  // The checkbox is sought by its role alone, so the fixture must not bring warnings to
  // acknowledge, which would add a second one.
  renderForTest(<Step session={testSession} diff={existing} />);
  await expect.element(isBlocked()).toBeVisible();
  await page.getByRole('checkbox').click();
  const name = page.getByLabelText('Name des neuen Projekts');
  // This differs from "Lindenhof" only in case and outer spaces, so it must still count as the
  // same name.
  await name.fill(' LINDENHOF ');
  await expect.element(isBlocked()).toBeVisible();
  await name.fill('Lindenhof (Kopie)');
  await expect.element(canContinue()).toBeVisible();
});

it('locks the choice of a separate project after the approval', async () => {
  // The choice starts out ticked because a locked checkbox can't be ticked, and the name field
  // exists only with the tick.
  renderForTest(<Step session={{ ...testSession, status: 'APPROVED' }} diff={existing} isCopy />);
  await expect.element(page.getByRole('checkbox')).toBeDisabled();
  await expect.element(page.getByLabelText('Name des neuen Projekts')).toBeDisabled();
});

const { summary } = testSession;
// Each case changes a single trait of the fixture's summary, so that every condition has to block
// by itself.
it.each([
  ['an invalid model', { ...summary, valid: false }],
  ['open assignments', { ...summary, unresolvedAssignments: [{}] }],
  ['something to resolve', { ...summary, requiresResolutionBeforeApply: true }],
  [
    'open reviews, whose number is shown only for a PDF',
    { ...summary, counts: { ...summary.counts, reviewRequiredCount: 1 } },
  ],
])('blocks the import because of %s', async (_, held) => {
  renderForTest(<Step session={{ ...testSession, summary: held }} diff={testSession.diff} />);
  await expect.element(isBlocked()).toBeVisible();
  await expect.element(page.getByText('Offene Prüfpunkte')).not.toBeInTheDocument();
});

interface Props {
  readonly session: ImportSession;
  readonly diff: ImportDiff;
  readonly isCopy?: boolean;
}

/**
 * The inputs are controlled, so without this state a click or typed text would have no effect.
 * isCopy merely sets the starting value.
 */
function Step({ session, diff, isCopy: isCopyAtFirst = false }: Props) {
  const [isAcknowledged, setIsAcknowledged] = useState(false);
  const [isCopy, setIsCopy] = useState(isCopyAtFirst);
  const [name, setName] = useState('');
  return (
    <ValidationStep
      session={session}
      diff={diff}
      warningsAcknowledged={isAcknowledged}
      onAcknowledgeChange={setIsAcknowledged}
      allowSeparateProjectCopy={isCopy}
      onAllowSeparateProjectCopyChange={setIsCopy}
      separateProjectName={name}
      onSeparateProjectNameChange={setName}
    />
  );
}
