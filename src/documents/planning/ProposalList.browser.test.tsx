import { expect, it, vi } from 'vitest';
import { page } from 'vitest/browser';
import type { EvsOccupancy, ListedProposal } from '../../core/contracts/documentPlanning.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { projectId } from '../../editing/editingFixtures.ts';
import PlanningUI from './PlanningUI.tsx';
import { idOf, makeProposal, markedCable } from './planningFixtures.ts';

const reason = page.getByLabelText('Prüfkommentar / Begründung');
const press = (name: string) => page.getByRole('button', { name });
const card = (name: string) => page.getByRole('listitem').filter({ hasText: name });

it('accepts selected pairs one after the other, each with the current version of its plan, and stops at a refusal', async () => {
  const proposals = [1, 2, 3].map((number) => makeProposal(number));
  proposals.push(makeProposal(4, { reviewCategory: 'REVIEW' }));
  const server = showProposals(proposals, (id) => (id === idOf(2) ? 409 : 200));
  await expect.element(card('M4')).toBeVisible();
  expect(card('M4').getByRole('checkbox').elements()).toHaveLength(0);
  for (const name of ['M3', 'M1', 'M2']) await card(name).getByRole('checkbox').click();
  await expect.element(press('Ausgewählte sichere Paare annehmen')).toBeDisabled();
  await reason.fill('Plan geprüft');
  await press('Ausgewählte sichere Paare annehmen').click();
  await expect.element(page.getByRole('alert')).toBeVisible();
  const input = { version: 1, action: 'ACCEPT', reason: 'Plan geprüft' };
  expect(server.sent).toEqual([
    { to: reviewOf(1), body: { ...input, planVersion: 7 } },
    { to: reviewOf(2), body: { ...input, planVersion: 8 } },
  ]);
  // The list was fetched when it was opened, and once after all reviews.
  expect(server.reads.filter((to) => to.includes('/planning/proposals'))).toHaveLength(2);
});

it('finds the proposals of a cable by its mark', async () => {
  const { reads } = showProposals([makeProposal(1)], () => 200);
  await page.getByText('Vorschlagsfilter').click();
  await page.getByLabelText('Kabelbezeichnung').fill('Kabel 7f39');
  await expect.poll(() => reads.some((to) => /proposals.*cable=VK(\+|%20)7&/.test(to))).toBe(true);
});

it('accepts a proposal for an EVS with the position that the user has searched for and chosen', async () => {
  const server = showProposals([evsProposal], () => 200);
  await press('Prüfen und korrigieren').click();
  const dialog = page.getByRole('dialog');
  await dialog.getByLabelText('EVS nach Nummer suchen').fill('');
  await expect.element(dialog.getByLabelText('EVS nach Nummer suchen')).toHaveValue('');
  await dialog.getByLabelText('EVS nach Nummer suchen').fill('5');
  await dialog.getByRole('combobox', { name: 'EVS' }).selectOptions('5 · Belegung geprüft');
  await dialog.getByRole('combobox', { name: 'Kassette / Position' }).selectOptions(idOf(52));
  await dialog.getByLabelText('Prüfkommentar / Begründung').fill('Vor Ort gesehen');
  await dialog.getByRole('button', { name: 'Geprüften Vorschlag annehmen' }).click();
  await expect.element(dialog).not.toBeInTheDocument();
  expect(server.sent).toEqual([
    {
      to: reviewOf(1),
      body: {
        ...{ version: 1, planVersion: 7, action: 'ACCEPT', reason: 'Vor Ort gesehen' },
        ...{ sourceTubeId: idOf(201), evsId: idOf(50), cassetteId: idOf(51), positionId: idOf(52) },
      },
    },
  ]);
});

it('forgets an EVS of the previous search, and offers none of them while the next search is running', async () => {
  showProposals([evsProposal], () => 200);
  await press('Prüfen und korrigieren').click();
  const search = page.getByLabelText('EVS nach Nummer suchen');
  const choice = page.getByRole('combobox', { name: 'EVS' });
  await search.fill('5');
  await expect.element(choice).toHaveTextContent('5 · Belegung geprüft');

  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  await search.fill(unansweredSearch);
  await choice.selectOptions('5 · Belegung geprüft');
  vi.runAllTimers();
  vi.useRealTimers();
  await expect.element(choice).toBeDisabled();
  await expect.element(choice).toHaveValue('');
});

it('shows a proposal as rejected if the answer was lost, but the list contains the rejection', async () => {
  const proposals = [makeProposal(1)];
  showProposals(proposals, () => {
    proposals[0] = makeProposal(1, { state: 'DISMISSED', version: 2 });
    return 502;
  });
  await reason.fill('Falscher Plan');
  await press('Ablehnen').click();
  await expect.element(card('M1')).toHaveTextContent('Abgelehnt');
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
});

it('keeps a rejected proposal in place after it has left the list', async () => {
  const proposals = [1, 2].map((number) => makeProposal(number, { reviewCategory: 'CONFLICT' }));
  const server = showProposals(proposals, () => {
    proposals.shift();
    return 200;
  });
  const pressed = card('M1').getByRole('button', { name: 'Ablehnen' });
  await expect.element(pressed).toHaveAccessibleDescription('Zuerst begründen, dann entscheiden');
  await reason.fill('Falscher Plan');
  await pressed.click();
  await expect.element(card('M1')).toHaveTextContent('Abgelehnt');
  await expect.element(pressed).toHaveAttribute('aria-disabled', 'true');
  await expect.element(pressed).toHaveFocus();
  await expect.element(card('M2').getByRole('button', { name: 'Ablehnen' })).toBeEnabled();
  expect(server.sent).toHaveLength(1);
});

const reviewOf = (number: number) =>
  `POST /api/projects/${projectId}/planning/proposals/${idOf(number)}/review`;

const evsProposal: ListedProposal = {
  ...makeProposal(1, {
    ...{ proposalKind: 'EVS', evsNumber: 4, targetTubeId: null },
    plan: { status: 'DRAFT', pop: { id: idOf(102), designation: 'P1' } },
  }),
  targetTube: null,
};
const unansweredSearch = '6';

function showProposals(proposals: ListedProposal[], decide: (id: string) => number) {
  const reads: string[] = [];
  let planVersion = 7;
  const cables = [{ cableDesignation: 'C1', lineIdentifier: '', tubes: [{ id: idOf(201), number: 1 }] }];
  const evs: EvsOccupancy = {
    ...{ id: idOf(50), number: 5, version: 1, popId: idOf(102), pop: { designation: 'P1' } },
    ...{ unconfirmed: 0, occupancyConfirmedAt: '2026-01-01T00:00:00Z' },
    positions: [
      {
        ...{ id: idOf(52), cassetteId: idOf(51), cassetteNumber: 1, code: 'A', state: 'FREE' },
        ...{ cassetteRezizRange: [1, 12], rezizRange: [1, 12], proposalIds: [], assignments: [] },
      },
    ],
  };
  const { sent } = renderWithServer(
    <PlanningUI projectId={projectId} admin />,
    (to) => {
      if (to.startsWith('GET')) reads.push(to);
      else {
        const status = decide(to.split('/').at(-2) ?? '');
        if (status === 200) planVersion += 1;
        return Response.json(status === 409 ? { code: 'PLANNING_CONFLICT' } : {}, { status });
      }
      if (to.includes('/cables')) return list([markedCable]);
      if (to.includes('/context/')) return { plan: { version: planVersion }, cables };
      if (to.includes(`search=${unansweredSearch}`)) return new Promise(() => {});
      if (to.includes('/planning/evs')) return to.includes('search=5') ? list([evs]) : list([]);
      return list(proposals);
    },
    '/?part=Vorschläge',
  );
  return { sent, reads };
}

function list(items: readonly unknown[]) {
  return { items, total: items.length };
}
