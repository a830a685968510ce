import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import type { PairProposal } from '../../core/contracts/planning.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { projectId } from '../../editing/editingFixtures.ts';
import { PairProposalReview } from './PairProposalReview.tsx';
import { planId } from './rangeFixtures.ts';

it('doesn’t let users confirm a pair without a reason or with a conflict', async () => {
  const proposals = [makeProposal(1, []), makeProposal(2, ['TUBE_ALREADY_ALLOCATED'])];
  const { sent } = renderWithServer(
    <PairProposalReview projectId={projectId} planId={planId} planVersion={3} />,
    (to) => {
      if (to.startsWith('POST')) {
        proposals[0] = { ...makeProposal(1, []), state: 'RESOLVED' };
        return {};
      }
      return to.includes('/documents')
        ? { total: 0 }
        : { items: proposals, total: proposals.length, page: 1, pageSize: 25 };
    },
  );
  const [first, second] = [page.getByRole('article').first(), page.getByRole('article').last()];
  const confirm = { name: 'Paar im Planentwurf bestätigen' };
  await expect.element(second).toHaveTextContent('Eine Tube ist bereits zugeordnet oder reserviert.');
  const reason = page.getByLabelText('Prüfkommentar / Begründung');
  await reason.fill('ja ');
  await expect.element(first.getByRole('button', confirm)).toBeDisabled();
  await reason.fill('Plan 7');
  await expect.element(second.getByRole('button', confirm)).toBeDisabled();
  await expect.element(second.getByRole('button', { name: 'Ablehnen' })).toBeEnabled();
  await first.getByRole('button', confirm).click();
  await expect.element(first).toHaveTextContent('Übernommen');
  await expect.element(first).toHaveFocus();
  await expect.element(reason).toHaveValue('Plan 7');
  expect(sent.map(({ body }) => body)).toEqual([
    { version: 1, planVersion: 3, action: 'CONFIRM', reason: 'Plan 7' },
  ]);
});

function makeProposal(number: number, conflicts: string[]): PairProposal {
  return {
    id: `cccccccc-0000-4000-8000-00000000000${number}`,
    version: number,
    proposalKind: 'PAIR',
    sourceLabel: `HK 1 · ${number}`,
    targetLabel: `KVz 7 · ${number}`,
    state: 'OPEN',
    conflicts,
  };
}
