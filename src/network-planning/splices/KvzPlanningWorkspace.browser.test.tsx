import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { PlanningCable } from '../../core/contracts/networkPlanning.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { projectId } from '../../editing/editingFixtures.ts';
import { DraftStoreProvider } from '../../editing/forms/DraftStoreProvider.tsx';
import { KvzPlanningWorkspace } from './KvzPlanningWorkspace.tsx';
import { makePlanningCable, makeSplice, makeTubes, muffeId } from './planningFixtures.ts';

const kvzId = 'bbbbbbbb-0000-4000-8000-000000000009';
const bundle = (number: number) => page.getByRole('checkbox', { name: new RegExp(`^Bd ${number}(?!\\d)`) });
const save = page.getByRole('button', { name: 'Speichern' });

/** Renders a cabinet with the given cables. `onSave` answers the writes. */
function show(cables: readonly PlanningCable[], onSave: () => Response, workspace?: object) {
  let current = cables;
  const { sent } = renderWithServer(
    <DraftStoreProvider>
      <KvzPlanningWorkspace projectId={projectId} kvzId={kvzId} />
    </DraftStoreProvider>,
    (to) => {
      if (to.startsWith('PATCH')) return onSave();
      if (workspace && to.endsWith('/allocations')) return { plans: [] };
      if (workspace && to.includes('/planning-workspace/')) return workspace;
      if (to.includes(`/kvz/${kvzId}`)) return { id: kvzId, number: 'KVz 9', address: 'Ring 9' };
      return { items: current, total: current.length, page: 1, pageSize: 25 };
    },
  );
  return { sent, change: (next: readonly PlanningCable[]) => (current = next) };
}

const refusal = () => Response.json({ code: 'STALE_WRITE' }, { status: 409 });

test('merges the selected tubes with the changes that another user has made in the meantime', async () => {
  const cable = makePlanningCable(1, {
    kvzId,
    kvzPlanConfigured: true,
    kvzPlanVersion: 1,
    kvzActiveGroups: [1, 2],
  });
  const answers = [refusal, () => Response.json(cable)];
  const { sent, change } = show([cable], () => {
    const answer = answers.shift();
    const isFirst = answers.length === 1;
    change([
      {
        ...cable,
        version: 7,
        kvzPlanVersion: isFirst ? 5 : 6,
        kvzActiveGroups: isFirst ? [2, 8] : [2, 8, 3],
      },
    ]);
    return answer?.() ?? refusal();
  });
  await userEvent.click(bundle(3));
  await userEvent.click(save);
  await expect.element(page.getByRole('alert')).toHaveTextContent('inzwischen geändert');
  await expect.element(bundle(1)).not.toBeChecked();
  await expect.element(bundle(8)).toBeChecked();
  await userEvent.click(save);
  await expect.element(page.getByRole('status')).toHaveTextContent('Plan gespeichert');
  expect(page.getByRole('alert').query()).toBeNull();
  expect(sent.map(({ body }) => body)).toEqual([
    { version: 1, cableVersion: 1, activeGroups: [1, 2, 3] },
    { version: 5, cableVersion: 7, activeGroups: [2, 8, 3] },
  ]);
});

test('shows a save as done if only its answer was lost', async () => {
  const cable = makePlanningCable(1, { kvzId });
  const { sent, change } = show([cable], () => {
    change([{ ...cable, version: 2, kvzPlanConfigured: true, kvzPlanVersion: 1, kvzActiveGroups: [4] }]);
    throw new TypeError('Failed to fetch');
  });
  await userEvent.click(bundle(4));
  await userEvent.click(save);
  await expect.element(page.getByRole('status')).toHaveTextContent('Plan gespeichert');
  expect(page.getByRole('alert').query()).toBeNull();
  expect(sent).toHaveLength(1);
});

test('deselects a Bd after a confirmation if its splices are unknown', async () => {
  const cable = makePlanningCable(1, { kvzId, kvzPlanConfigured: true, kvzActiveGroups: [1, 2] });
  const { sent } = show([cable], () => Response.json({}));
  await userEvent.click(bundle(2));
  await userEvent.click(save);
  await expect.element(page.getByRole('dialog')).toHaveTextContent('Bd 2Vielleicht gespleißt');
  await userEvent.click(page.getByRole('button', { name: 'Bestätigen' }));
  await expect.element(page.getByRole('status')).toHaveTextContent('Plan gespeichert');
  expect(sent.map(({ body }) => body)).toEqual([{ cableVersion: 1, activeGroups: [1] }]);
});

test('asks before it deselects a Bd that is spliced in a plan whose state this version doesn’t know yet', async () => {
  const endpoint = { id: muffeId, type: 'MUFFE', label: 'M1', address: '' } as const;
  const cable = makePlanningCable(1, {
    ...{ kvzId, kvzPlanConfigured: true, kvzActiveGroups: [1, 2] },
    ends: [{ side: 'A', endpoint }],
  });
  const trunk = makePlanningCable(2);
  const { sent } = show([cable], () => Response.json({}), {
    owner: { designation: 'M1', schacht: { number: 'S1', address: 'Ring 1' } },
    cables: [cable, trunk],
    tubes: [...makeTubes(cable), ...makeTubes(trunk)],
    assignments: [makeSplice([trunk, 1], [cable, 2])],
    plan: { id: muffeId, version: 1, status: 'IN_REVIEW' },
    validation: null,
  });
  await userEvent.click(bundle(2));
  await userEvent.click(save);
  await expect.element(page.getByRole('dialog')).toHaveTextContent('Bd 2M1 · Vielleicht gespleißt');
  expect(sent).toEqual([]);
});

test('asks which of several cables to plan, and leaves cables without twelve fibres per tube to other tools', async () => {
  show([makePlanningCable(1, { kvzId }), makePlanningCable(2, { kvzId, fibersPerTube: 8 })], refusal);
  const choice = page.getByLabelText('Physisches Kabel');
  await expect.element(choice).toBeVisible();
  expect(bundle(1).query()).toBeNull();
  await userEvent.selectOptions(choice, page.getByRole('option', { name: /K2/ }));
  await expect.element(page.getByText('benötigt 12 Fasern')).toBeVisible();
  expect(save.query()).toBeNull();
});

test('keeps the selected tubes on the screen when a colleague lays another cable or moves this one, until they are discarded', async () => {
  const [cable, other] = [makePlanningCable(1, { kvzId }), makePlanningCable(2, { kvzId })];
  const { change } = show([cable], refusal);
  const returnToPage = () => window.dispatchEvent(new Event('visibilitychange'));
  await userEvent.click(bundle(3));
  change([cable, other]);
  returnToPage();
  await expect.element(page.getByRole('option', { name: /K2/ })).toBeInTheDocument();
  await expect.element(bundle(3)).toBeChecked();

  // The colleague moves the first cable to another cabinet.
  change([other]);
  returnToPage();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Kabel nicht mehr verfügbar');
  await expect.element(page.getByRole('heading', { name: /K1/ })).toBeVisible();
  await expect.element(bundle(3)).toBeChecked();
  expect(save.query()).toBeNull();
  await userEvent.click(page.getByRole('button', { name: 'Nicht gespeicherte Auswahl verwerfen' }));
  await expect.element(page.getByRole('heading', { name: /K2/ })).toBeVisible();
  await expect.element(bundle(3)).not.toBeChecked();
});
