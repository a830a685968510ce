import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import type { PopWorkspace } from '../../core/contracts/networkPlanning.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { projectId } from '../../editing/editingFixtures.ts';
import { DraftStoreProvider } from '../../editing/forms/DraftStoreProvider.tsx';
import { makePlanningCable, makeTubes } from '../splices/planningFixtures.ts';
import { PopPlanningWorkspace } from './PopPlanningWorkspace.tsx';

const popId = 'bbbbbbbb-0000-4000-8000-000000000002';
const cable = makePlanningCable(1, { rezizCount: 12, fibersPerTube: 12 });
const tubes = makeTubes(cable, 1);
const press = (name: string) => page.getByRole('button', { name }).click();

it('repeats a save and an approval with a new request id after a refusal, and with the same id after a lost answer', async () => {
  let workspace: PopWorkspace = {
    owner: { designation: 'P1', address: 'Ring 1' },
    cables: [cable],
    tubes,
    assignments: [],
    reserves: [],
    plan: { id: popId, version: 3, status: 'DRAFT' },
    validation: null,
  };
  const idsOf = (step: string) =>
    sent.filter(({ to }) => to.endsWith(step)).map(({ body }) => (body as { requestId: string }).requestId);

  function answerStep(step: string) {
    const ids = idsOf(step);
    // Refuses the first request id, even if it is sent again, like a server that remembers refused requests.
    if (ids.at(-1) === ids[0]) return Response.json({ code: 'STALE_WRITE' }, { status: 409 });
    if (ids.length === 2) throw new TypeError('Failed to fetch');
    const isApproved = step === '/approve';
    workspace = {
      ...workspace,
      reserves: tubes.map(({ id }) => ({ tubeId: id })),
      plan: { id: popId, version: 4, status: isApproved ? 'APPROVED' : 'DRAFT' },
      validation: { valid: true, errors: [] },
    };
    return { version: 4 };
  }

  const { sent } = renderWithServer(
    <DraftStoreProvider>
      <PopPlanningWorkspace projectId={projectId} popId={popId} />
    </DraftStoreProvider>,
    (to) => {
      if (to.endsWith('/save')) return answerStep('/save');
      if (to.endsWith('/approve')) return answerStep('/approve');
      if (to.endsWith('/preview')) return { items: [], reserveTubeIds: [tubes[0]?.id], token: 'seen' };
      if (to.includes('/evs-options')) return { from: 1, pageSize: 6, to: 6, maximumNumber: 9, options: [] };
      return to.includes('/planning-workspace/') ? workspace : { items: [], total: 0 };
    },
  );
  await page.getByLabelText('Physisches Kabel').selectOptions(cable.id);
  await press('Weiter — EVS auswählen');
  await page.getByRole('dialog').getByRole('button', { name: 'Bestätigen' }).click();
  await press('Zuordnung prüfen');
  for (const step of ['Plan speichern', 'Plan freigeben']) {
    const button = page.getByRole('button', { name: step });
    await expect.element(button).toBeVisible();
    // The second click of a double click on the previous step's button must not send this step.
    button.element().dispatchEvent(new MouseEvent('click', { detail: 2, bubbles: true }));
    await press(step);
    await expect.element(page.getByRole('alert')).toHaveTextContent('inzwischen geändert');
    await press(step);
    await expect.element(page.getByRole('alert')).toHaveTextContent('nicht gespeichert');
    await press(step);
    await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  }
  await expect.element(page.getByText('Plan freigegeben')).toBeVisible();
  for (const step of ['/save', '/approve']) {
    const [refused, lost, repeated] = idsOf(step);
    expect(lost).not.toBe(refused);
    expect(repeated).toBe(lost);
  }
});
