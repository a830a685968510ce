/*
 * Checks what the origin line says about a splice in each of its states: carried over, done by a
 * crew, being saved, failed and unfinished. The cases build on two records, one completed by a
 * crew and one carried over.
 */
import type { ReactNode } from 'react';
import { MemoryRouter } from 'react-router';
import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import type { SpliceProgress } from '../core/contracts/splicePlans.ts';
import { renderForTest } from '../core/ui/renderForTest.ts';
import { ExecutionOrigin } from './ExecutionOrigin.tsx';

const finished: SpliceProgress = {
  completed: true,
  version: 1,
  completionSource: 'WORKER',
  completedAt: null,
  updatedAt: '',
  updatedBy: null,
};
/**
 * Has both a `carrySource`, for the link, and a `carriedFromId`, the fallback text when no link
 * can be made.
 */
const carried: SpliceProgress = {
  ...finished,
  completionSource: 'CARRIED',
  carriedFromId: 'old-assignment',
  carrySource: {
    assignmentId: 'a',
    planId: 'n',
    revision: 2,
    popId: 'o',
    muffeId: null,
    completedAt: null,
    completedBy: { id: 'u', name: 'Jana Vogt' },
  },
};

// The source has no `muffeId`, so the link leads to the plan tab of its POP, `o`, with plan `n`
// chosen.
it('links to the revision in which a carried-over splice was completed', async () => {
  show(<ExecutionOrigin progress={carried} pending={false} error={null} projectId="p" />);
  await expect
    .element(page.getByRole('link', { name: 'Planrevision 2' }))
    .toHaveAttribute('href', '/projects/p/pops/o?tab=plan&plan=n');
  await expect.element(page.getByRole('status')).toHaveTextContent('Jana Vogt');
});

// The patterns with both `^` and `$` also prove that nothing else is shown, such as carry-over
// details for a crew's splice.
it.each([
  [
    'the id of the earlier splice if the project is unknown',
    carried,
    false,
    null,
    /Bestätigt übernommen.*old-assignment/,
  ],
  ['that a crew has completed the splice', finished, false, null, /^Vom Mitarbeiter ausgeführt$/],
  ['that a save is in flight', finished, true, null, /^Wird gespeichert…$/],
  ['that a save has failed', finished, false, new Error(), /^Nicht gespeichert/],
  ['nothing for an unfinished splice', { ...finished, completed: false }, false, null, /^$/],
])('shows %s', async (_what, progress, pending, error, text) => {
  // No `projectId` is passed, so the carried splice shows its earlier id in place of a link.
  show(<ExecutionOrigin progress={progress} pending={pending} error={error} />);
  await expect.element(page.getByRole('status')).toHaveTextContent(text);
});

/**
 * The link in the component needs a router around it.
 */
function show(element: ReactNode) {
  renderForTest(<MemoryRouter>{element}</MemoryRouter>);
}
