import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import type { MuffeSaveInput, MuffeWorkspace } from '../../core/contracts/networkPlanning.ts';
import { renderWithServer } from '../../core/ui/renderWithServer.tsx';
import { projectId } from '../../editing/editingFixtures.ts';
import { DraftStoreProvider } from '../../editing/forms/DraftStoreProvider.tsx';
import { MuffePlanningWorkspace } from './MuffePlanningWorkspace.tsx';
import { makePlanningCable, makeTubes, muffeId, tubeId } from './planningFixtures.ts';

const trunk = makePlanningCable(1);
const cabinets = [1, 2].map((number) => ({
  id: `aaaaaaaa-0000-4000-8000-00000000000${number}`,
  number: `KVz ${number}`,
  address: '',
}));
const button = (name: string) => page.getByRole('button', { name });
const group = (number: number) => page.getByRole('checkbox', { name: `HK-Bd ${number}` });
const savePlan = button('Plan speichern');

async function reserve(number: number) {
  await button('Als Reserve markieren').click();
  await group(number).click();
  await button('Auswahl übernehmen').click();
}

it('keeps choices made during a save for the next one, and shows the error if a save fails', async () => {
  const { saves, answerSave } = openWorkspace(4);
  await reserve(1);
  await savePlan.click();
  await reserve(2);
  answerSave();
  await expect.element(page.getByText('Plan gespeichert')).toBeVisible();
  await expect.element(page.getByText('Als Reserve ausgewählt: 1 Gruppen')).toBeVisible();

  await savePlan.click();
  await button('Als Reserve markieren').click();
  answerSave('STALE_WRITE');
  await button('Auswahl übernehmen').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('inzwischen geändert');
  await savePlan.click();
  answerSave('STALE_WRITE');
  await button('Aktuelle Daten laden – Auswahl behalten').click();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
  await savePlan.click();
  answerSave();
  await expect.element(page.getByText('Als Reserve ausgewählt')).not.toBeInTheDocument();

  expect(saves().map(({ version, reserveTubeIds }) => [version, reserveTubeIds])).toEqual([
    [null, [tubeId(trunk, 1)]],
    [1, [tubeId(trunk, 2)]],
    [1, [tubeId(trunk, 2)]],
    [1, [tubeId(trunk, 2)]],
  ]);
  expect(new Set(saves().map(({ requestId }) => requestId)).size).toBe(4);
});

it('saves the choices made during a save whose answer was lost', async () => {
  const { saves, answerSave } = openWorkspace(2);
  await reserve(1);
  await savePlan.click();
  await reserve(2);
  answerSave('LOST_AFTER');
  await expect.element(page.getByText('Plan gespeichert')).toBeVisible();
  await savePlan.click();
  answerSave();
  await expect.element(page.getByText('Als Reserve ausgewählt')).not.toBeInTheDocument();
  expect(saves().map(({ version, reserveTubeIds }) => [version, reserveTubeIds])).toEqual([
    [null, [tubeId(trunk, 1)]],
    [1, [tubeId(trunk, 2)]],
  ]);
});

it('resends a save that never reached the server as the same request', async () => {
  const { saves, answerSave } = openWorkspace(2);
  await reserve(1);
  await savePlan.click();
  answerSave('LOST');
  await expect.element(page.getByRole('alert')).toHaveTextContent('nicht gespeichert');
  await savePlan.click();
  answerSave();
  await expect.element(page.getByText('Plan gespeichert')).toBeVisible();
  expect(saves()[1]).toEqual(saves()[0]);
});

it('offers the approval according to the current workspace, not to the answer of the last save', async () => {
  const { answerSave, addCable } = openWorkspace(1);
  await reserve(1);
  await savePlan.click();
  addCable();
  answerSave();
  await expect.element(page.getByText('Plan gespeichert')).toBeVisible();
  await expect.element(button('Plan freigeben')).not.toBeInTheDocument();
  await reserve(1);
  await savePlan.click();
  answerSave();
  await expect.element(button('Plan freigeben')).toBeEnabled();
});

it('offers the approval according to the answer of the last save if the workspace contains no validation', async () => {
  const { answerSave } = openWorkspace(1, false);
  await reserve(1);
  await savePlan.click();
  answerSave();
  await expect.element(button('Plan freigeben')).toBeEnabled();
});

it('lists what wasn’t saved because a colleague has approved the plan, until the user discards it', async () => {
  const { answerSave, approve } = openWorkspace(2);
  await reserve(1);
  await savePlan.click();
  answerSave();
  await expect.element(page.getByText('Plan gespeichert')).toBeVisible();
  await reserve(2);
  approve();
  await savePlan.click();
  answerSave('STALE_WRITE');
  await expect.element(page.getByRole('alert')).toHaveTextContent('Dieser Plan ist freigegeben');
  await expect.element(page.getByText('K1 · HK-Bd 2 → Reserve')).toBeVisible();
  expect(page.getByText('HK-Bd 1').query()).toBeNull();
  expect(page.getByText('Plan freigegeben').query()).toBeNull();
  await button('Nicht gespeicherte Auswahl verwerfen').click();
  await expect.element(page.getByText('Plan freigegeben')).toBeVisible();
  expect(page.getByRole('alert').query()).toBeNull();
});

it('keeps the begun description of a cable only for the cabinet to which it leads', async () => {
  openWorkspace(1);
  const designation = page.getByLabelText('Bezeichnung');
  async function addCableTo(cabinet: string) {
    await button('KVz hinzufügen').click();
    await button(cabinet).click();
    await button('Kabel hinzufügen').click();
  }
  await addCableTo('KVz 1');
  await designation.fill('K 1 zu KVz 1');
  await button('Abbrechen').click();
  await addCableTo('KVz 2');
  await expect.element(designation).toHaveValue('');
  await button('Abbrechen').click();
  await addCableTo('KVz 1');
  await expect.element(designation).toHaveValue('K 1 zu KVz 1');
});

it('lists a saved splice onto an EVS, which has no target tube', async () => {
  openWorkspace(2, true, [
    {
      ...{ id: muffeId, sourceTubeId: tubeId(trunk, 1), sourceTube: { connectionId: trunk.id, number: 1 } },
      ...{ targetTubeId: '', evs: { number: 2 }, cassette: { number: 1 }, position: { code: 'B' } },
    },
  ]);
  await expect.element(page.getByText('Noch zuzuordnen: 1 Gruppen')).toBeVisible();
  await page.getByText(/^1 gespeicherte/).click();
  await expect.element(page.getByText(/HK-Bd 1 → EVS 2 · 1 \/ B$/)).toBeVisible();
});

type Fault = 'STALE_WRITE' | 'LOST' | 'LOST_AFTER';

/** Opens a closure with one cable. The fake server stores what is saved. */
function openWorkspace(
  tubeCount: number,
  isValidated = true,
  assignments: MuffeWorkspace['assignments'] = [],
) {
  let workspace: MuffeWorkspace = {
    owner: { designation: 'M1', schacht: { number: 'S1', address: 'Ring 1' } },
    cables: [trunk],
    tubes: makeTubes(trunk, tubeCount),
    assignments,
    reserves: [],
    plan: null,
    validation: null,
  };
  // One answer per save. The test may provide it before or after the request arrives.
  const answers = Array.from({ length: 5 }, () => Promise.withResolvers<Fault | undefined>());
  let answerCount = 0;

  function keep({ reserveTubeIds }: MuffeSaveInput) {
    const reserves = [...workspace.reserves, ...reserveTubeIds.map((id) => ({ tubeId: id }))];
    const version = (workspace.plan?.version ?? 0) + 1;
    workspace = {
      ...workspace,
      reserves,
      plan: { id: muffeId, version, status: 'DRAFT', replacesPlanId: null, technicalChangeId: null },
      validation: isValidated ? { valid: reserves.length === workspace.tubes.length, errors: [] } : null,
    };
    return { version, validation: { valid: true } };
  }

  const place = <MuffePlanningWorkspace projectId={projectId} muffeId={muffeId} />;
  const { sent } = renderWithServer(<DraftStoreProvider>{place}</DraftStoreProvider>, async (to) => {
    const [, list] = /(kvz|muffen|pops|cables)\?/.exec(to) ?? [];
    if (list) {
      const items = list === 'kvz' ? cabinets : [];
      return { items, total: items.length, page: 1, pageSize: 25 };
    }
    if (!to.startsWith('POST')) return workspace;
    const input = saves().at(-1) as MuffeSaveInput;
    const fault = await answers[saves().length - 1]?.promise;
    if (fault === 'STALE_WRITE') return Response.json({ code: fault }, { status: 409 });
    const answer = fault !== 'LOST' && keep(input);
    if (fault) throw new TypeError('Failed to fetch');
    return answer;
  });
  const saves = () => sent.map(({ body }) => body as MuffeSaveInput);

  return {
    saves,
    answerSave(fault?: Fault) {
      answers[answerCount]?.resolve(fault);
      answerCount += 1;
    },
    approve() {
      if (workspace.plan) workspace = { ...workspace, plan: { ...workspace.plan, status: 'APPROVED' } };
    },
    addCable() {
      const added = makePlanningCable(2);
      workspace = {
        ...workspace,
        cables: [trunk, added],
        tubes: [...workspace.tubes, ...makeTubes(added, 1)],
      };
    },
  };
}
